import type { SupervisorForm } from "../shell/SupervisorForm";
import { bind, focus } from "../widgets/bind";

/** Where a supervisor types name and password. */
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
          {...bind(ctrl, "username")}
          ref={focus}
          placeholder="Informe o usuário autorizador"
          autoCapitalize="none"
        />
      </label>
      <label>
        Senha
        <input
          {...common}
          {...bind(ctrl, "password")}
          type="password"
          placeholder="Informe a senha do autorizador"
        />
      </label>
    </>
  );
}
