import "../src/themes/look.css";

// A hand-written sign-in, to compare the app with. Its form is part of the HTML, as in the app.
const [user, password] = document.querySelectorAll("input");
const button = document.querySelector("button");
document.body.addEventListener("input", () => {
  if (button) button.disabled = !user?.value || !password?.value;
});
user?.focus();
