import type { PasswordChange } from "../shell/login/PasswordChange";
import { asTyped, bind, focus, secret } from "../widgets/bind";
import { FormBar } from "../widgets/FormBar";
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
      footer={
        <FormBar
          action="Atualizar senha"
          disabled={!ctrl.filled}
          onCancel={() => ctrl.closePwdChangeModal()}
        />
      }
    >
      <label>
        Usuário
        <input {...asTyped} {...bind(data, "username")} ref={focus} maxLength={100} />
      </label>
      <label>
        Senha atual
        <input {...password} {...bind(data, "currentPwd")} placeholder="Senha atual" />
      </label>
      <label>
        Nova senha
        <input {...password} {...bind(data, "password")} placeholder="Nova atual" />
      </label>
      <label>
        Confirme nova senha
        <input {...password} {...bind(data, "newPwdConfirmation")} placeholder="Confirme nova senha" />
      </label>
    </Screen>
  );
}
