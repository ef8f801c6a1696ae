import { APP_NAME_DESC } from "../foundation/AppFields";
import type { authmanagerCtrl } from "../shell/authmanagerCtrl";
import { asTyped, bind, focus, secret } from "../widgets/bind";
import { Screen } from "../widgets/Screen";

export default function AuthManager({ ctrl }: { ctrl: authmanagerCtrl }) {
  const { app, user } = ctrl;
  const common = { inputMode: app.fields.loginKeyboardType, autoComplete: "off" } as const;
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
        <input {...common} {...asTyped} {...bind(user, "login")} ref={focus} maxLength={25} />
      </label>
      <label>
        Senha
        <input {...common} {...bind(user, "password")} {...secret} maxLength={50} />
      </label>
    </Screen>
  );
}
