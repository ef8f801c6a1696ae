import { KeyRound, Settings } from "lucide-preact";
import { APP_NAME_DESC, PAF_VERSION } from "../foundation/AppFields";
import type { LoginCtrl } from "../shell/LoginCtrl";
import { bind } from "../widgets/bind";
import { Screen } from "../widgets/Screen";

export default function Login({ ctrl }: { ctrl: LoginCtrl }) {
  const { user, loadingState } = ctrl;
  const { loginKeyboardType } = ctrl.app.fields;
  return (
    <Screen title={`${APP_NAME_DESC} - Entrar`} footer={<Footer ctrl={ctrl} />}>
      <form
        onSubmit={(event) => {
          event.preventDefault();
          void ctrl.login();
        }}
      >
        <div class="logo" />
        <input
          {...bind(user, "username")}
          inputMode={loginKeyboardType}
          aria-label="Usuário"
          placeholder="Usuário"
          maxLength={50}
          autoComplete="off"
          autoCorrect="off"
          autoCapitalize="none"
          spellcheck={false}
          disabled={loadingState}
        />
        <input
          {...bind(user, "password")}
          type="password"
          inputMode={loginKeyboardType}
          aria-label="Senha"
          placeholder="Senha"
          maxLength={50}
          autoComplete="off"
          disabled={loadingState}
        />
        <button
          type="submit"
          aria-busy={loadingState}
          disabled={!user.username || !user.password || loadingState}
        >
          Entrar
        </button>
      </form>
    </Screen>
  );
}

function Footer({ ctrl }: { ctrl: LoginCtrl }) {
  const { fiscalMenuEnabled, passwordChangeEnabled, appVersion, terminalNumber } = ctrl.app.fields;
  return (
    <div class="bar">
      <small>
        v.{fiscalMenuEnabled && `${PAF_VERSION} / `}
        {appVersion}
        <br />
        term.: {terminalNumber}
      </small>
      {passwordChangeEnabled && (
        <button
          type="button"
          aria-label="Alterar senha"
          disabled={ctrl.loadingState || !ctrl.canReachBackOffice}
          onClick={() => ctrl.passwordChange.openPwdChangeModal()}
        >
          <KeyRound />
        </button>
      )}
      <button
        type="button"
        aria-label="Configurações"
        disabled={ctrl.loadingState}
        onClick={() => ctrl.configuration.openModal()}
      >
        <Settings />
      </button>
    </div>
  );
}
