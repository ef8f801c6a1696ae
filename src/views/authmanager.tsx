import { APP_NAME_DESC } from "../foundation/AppFields";
import type { authmanagerCtrl } from "../shell/authmanagerCtrl";
import { Screen } from "../widgets/Screen";

export default function AuthManager({ ctrl }: { ctrl: authmanagerCtrl }) {
  const { app, user } = ctrl;
  const keyboard = app.fields.loginKeyboardType;
  return (
    <Screen
      title={APP_NAME_DESC}
      onSubmit={() => ctrl.managerAuthentication()}
      footer={
        <button type="submit" disabled={!ctrl.canConfirm}>
          Confirmar
        </button>
      }
    >
      <h2>Autorização</h2>
      <label>
        Login
        <input
          inputMode={keyboard}
          maxLength={25}
          autoComplete="off"
          autoCapitalize="none"
          value={user.login}
          onInput={(event) => {
            user.login = event.currentTarget.value;
          }}
        />
      </label>
      <label>
        Senha
        <input
          type="password"
          inputMode={keyboard}
          maxLength={50}
          autoComplete="off"
          value={user.password}
          onInput={(event) => {
            user.password = event.currentTarget.value;
          }}
        />
      </label>
    </Screen>
  );
}
