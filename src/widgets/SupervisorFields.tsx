import type { SupervisorForm } from "../shell/SupervisorForm";
import { bind, focus } from "./bind";

/** Where a supervisor types name and password; the name has the focus first. */
export function SupervisorFields({ form }: { form: SupervisorForm }) {
  const common = {
    inputMode: form.app.fields.loginKeyboardType,
    maxLength: 50,
    autoComplete: "off",
  } as const;
  return (
    <>
      <label>
        Usuário
        <input
          {...common}
          {...bind(form, "username")}
          ref={focus}
          placeholder="Informe o usuário autorizador"
          autoCapitalize="none"
        />
      </label>
      <label>
        Senha
        <input
          {...common}
          {...bind(form, "password")}
          type="password"
          placeholder="Informe a senha do autorizador"
        />
      </label>
    </>
  );
}
