import "../src/themes/look.css";
import "../src/themes/shell.css";

/** The sign-in, written by hand for the browser. */
document.body.className = "Quor";
document.body.innerHTML = `
  <form class="screen">
    <header><h1>Halvix Mobile - Entrar</h1></header>
    <main>
      <input placeholder="Usuário" autocomplete="off">
      <input placeholder="Senha" type="password" autocomplete="off">
      <button disabled>Entrar</button>
    </main>
    <footer>v.1.0.0</footer>
  </form>`;
const [user, password] = document.querySelectorAll("input");
const button = document.querySelector("button");
document.body.addEventListener("input", () => {
  if (button) button.disabled = !user?.value || !password?.value;
});
user?.focus();
