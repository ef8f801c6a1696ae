import { APP_NAME_DESC } from "../foundation/AppFields";
import type { authmanagerCtrl } from "../shell/authmanagerCtrl";
import { asTyped, bind, secret } from "../widgets/bind";
import { TextField } from "../widgets/fields/TextField";
import { Screen } from "../widgets/Screen";

export default function AuthManager({ ctrl }: { ctrl: authmanagerCtrl }) {
  const { app, user } = ctrl;
  const common = { inputMode: app.fields.loginKeyboardType } as const;
  return (
    <Screen
      title={APP_NAME_DESC}
      onSubmit={() => ctrl.managerAuthentication()}
      action="Confirmar"
      disabled={!ctrl.canConfirm}
    >
      <h2>Autorização</h2>
      <TextField label="Login" {...common} {...asTyped} {...bind(user, "login")} takesFocus maxLength={25} />
      <TextField label="Senha" {...common} {...bind(user, "password")} {...secret} maxLength={50} />
    </Screen>
  );
}
