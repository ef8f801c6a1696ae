import type { App } from "../../app";

/** Slides in over the last lines of the content, or over the foot where the camera's preview would cover it. */
export function MessageBar({ app: { screens, snackbar } }: { app: App }) {
  const { visible, options } = snackbar;
  const { message, buttonName, buttonFunction = () => snackbar.hide() } = options;
  const { buttonColor = "#a1c2fa", messageColor = "white", textAlign = "left" } = options;
  const byCamera = screens.current?.state.name === "calderine.camera-product-search";
  return (
    <div class={byCamera ? "snackbar below-preview" : "snackbar"} role="status">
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
