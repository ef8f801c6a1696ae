import type { LoginCtrl } from "../shell/LoginCtrl";

export default function Login({ ctrl }: { ctrl: LoginCtrl }) {
  return (
    <main class="container">
      <h1>{ctrl.app.fields.appVersion}</h1>
      <input
        aria-label="Usuário"
        value={ctrl.username}
        onInput={(event) => {
          ctrl.username = event.currentTarget.value;
        }}
      />
      <p>{ctrl.username}</p>
    </main>
  );
}
