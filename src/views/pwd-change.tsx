import type { PasswordChange } from "../shell/login/PasswordChange";
import { asTyped, bind, secret } from "../widgets/bind";
import { TextField } from "../widgets/fields/TextField";
import { Screen } from "../widgets/Screen";

export default function PwdChange({ ctrl }: { ctrl: PasswordChange }) {
  const data = ctrl.changePwdData;
  const password = {
    ...secret,
    inputMode: ctrl.app.fields.loginKeyboardType,
    maxLength: 50,
  } as const;
  return (
    <Screen
      title="Alteração de Senha"
      onClose={() => ctrl.closePwdChangeModal()}
      onSubmit={() => ctrl.changePassword()}
      action="Atualizar senha"
      disabled={!ctrl.filled}
      onCancel={() => ctrl.closePwdChangeModal()}
    >
      <TextField label="Usuário" {...asTyped} {...bind(data, "username")} takesFocus maxLength={100} />
      <TextField label="Senha atual" {...password} {...bind(data, "currentPwd")} placeholder="Senha atual" />
      <TextField label="Nova senha" {...password} {...bind(data, "password")} placeholder="Nova atual" />
      <TextField
        label="Confirme nova senha"
        {...password}
        {...bind(data, "newPwdConfirmation")}
        placeholder="Confirme nova senha"
      />
    </Screen>
  );
}
