import type { App } from "../../app";

/** A short message that slides in over the last lines of the content. */
export function MessageBar({ app: { snackbar } }: { app: App }) {
  const { visible, options } = snackbar;
  const { message, buttonName, buttonFunction = () => snackbar.hide() } = options;
  const { buttonColor = "#a1c2fa", messageColor = "white", textAlign = "left" } = options;
  return (
    <div class="snackbar" role="status">
      <div class={visible ? "visible" : ""}>
        <p style={{ color: messageColor, textAlign }}>{message}</p>
        {buttonName?.trim() && (
          <button type="button" style={{ color: buttonColor }} onClick={buttonFunction}>
            {buttonName}
          </button>
        )}
      </div>
    </div>
  );
}
