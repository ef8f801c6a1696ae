import type { SupervisorForm } from "../shell/SupervisorForm";
import { asTyped, bind, secret } from "../widgets/bind";
import { TextField } from "../widgets/fields/TextField";

/** Fields for a supervisor's login and password. */
export default function RequestAuth({ ctrl }: { ctrl: SupervisorForm }) {
  const common = {
    inputMode: ctrl.app.fields.loginKeyboardType,
    maxLength: 50,
  } as const;
  return (
    <>
      <TextField
        label="Usuário"
        {...common}
        {...asTyped}
        {...bind(ctrl, "username")}
        takesFocus
        placeholder="Informe o usuário autorizador"
      />
      <TextField
        label="Senha"
        {...common}
        {...bind(ctrl, "password")}
        {...secret}
        placeholder="Informe a senha do autorizador"
      />
    </>
  );
}
