import "../src/themes/look.css";
import "../src/themes/shell.css";

// The sign-in, written by hand for the browser. Its form comes with the page, as that of the app does.
const [user, password] = document.querySelectorAll("input");
const button = document.querySelector("button");
document.body.addEventListener("input", () => {
  if (button) button.disabled = !user?.value || !password?.value;
});
user?.focus();
