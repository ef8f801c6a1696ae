import { FileText, KeyRound, Settings } from "lucide-preact";
import { APP_NAME_DESC, PAF_VERSION } from "../foundation/AppFields";
import type { LoginCtrl } from "../shell/LoginCtrl";
import { asTyped, bind, focus, secret } from "../widgets/bind";
import { Screen } from "../widgets/Screen";

export default function Login({ ctrl }: { ctrl: LoginCtrl }) {
  const { user, loadingState } = ctrl;
  const common = {
    inputMode: ctrl.app.fields.loginKeyboardType,
    maxLength: 50,
    autoComplete: "off",
    // Read-only and not disabled, because a disabled field would lose the focus.
    readOnly: loadingState,
  } as const;
  return (
    <Screen title={`${APP_NAME_DESC} - Entrar`} onSubmit={() => ctrl.login()} footer={<Footer ctrl={ctrl} />}>
      <div class="logo" />
      <input
        {...common}
        {...asTyped}
        {...bind(user, "username")}
        ref={focus}
        onKeyDown={({ key, currentTarget }) => {
          // A cashier who goes on typing in this field would show his password.
          if (key === "Enter" && user.username && !user.password)
            currentTarget.form?.querySelector<HTMLInputElement>("[type=password]")?.focus();
        }}
        aria-label="Usuário"
        placeholder="Usuário"
      />
      <input {...common} {...bind(user, "password")} {...secret} aria-label="Senha" placeholder="Senha" />
      <button
        type="submit"
        aria-busy={loadingState}
        disabled={!user.username || !user.password || loadingState}
      >
        Entrar
      </button>
      <div class="logo app" role="img" aria-label="Halvix" />
    </Screen>
  );
}

function Footer({ ctrl }: { ctrl: LoginCtrl }) {
  const { configuration, loadingState, passwordChange } = ctrl;
  const { fields, fiscalMenuModal } = ctrl.app;
  const { fiscalMenuEnabled, passwordChangeEnabled, appVersion, terminalNumber } = fields;
  return (
    <div class="bar">
      <small>
        v.{fiscalMenuEnabled && `${PAF_VERSION} / `}
        {appVersion}
        <br />
        term.: {terminalNumber}
      </small>
      {fiscalMenuEnabled && (
        <button
          type="button"
          aria-label="Fiscal"
          disabled={loadingState || !configuration.canReachBackOffice}
          onClick={() => fiscalMenuModal.open()}
        >
          <FileText />
        </button>
      )}
      {passwordChangeEnabled && (
        <button
          type="button"
          aria-label="Alterar senha"
          disabled={loadingState || !configuration.canReachBackOffice}
          onClick={() => passwordChange.openPwdChangeModal()}
        >
          <KeyRound />
        </button>
      )}
      <button
        type="button"
        aria-label="Configurações"
        disabled={loadingState}
        onClick={() => configuration.openModal()}
      >
        <Settings />
      </button>
    </div>
  );
}
