import type { SupervisorForm } from "../shell/SupervisorForm";
import { asTyped, bind, focus, secret } from "../widgets/bind";

/** Fields for a supervisor's login and password. */
export default function RequestAuth({ ctrl }: { ctrl: SupervisorForm }) {
  const common = {
    inputMode: ctrl.app.fields.loginKeyboardType,
    maxLength: 50,
    autoComplete: "off",
  } as const;
  return (
    <>
      <label>
        Usuário
        <input
          {...common}
          {...asTyped}
          {...bind(ctrl, "username")}
          ref={focus}
          placeholder="Informe o usuário autorizador"
        />
      </label>
      <label>
        Senha
        <input
          {...common}
          {...bind(ctrl, "password")}
          {...secret}
          placeholder="Informe a senha do autorizador"
        />
      </label>
    </>
  );
}
