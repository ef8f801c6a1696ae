import type { DialogHTMLAttributes, TargetedEvent } from "preact";
import type { App } from "../app";
import type { Popup, PopupInput, Window } from "../shell/Popups";
import { RichText, type Text } from "../shell/text";

/** Everything that lies over the screen: popups, windows, the busy overlay and passing information. */
export function Layers({ app }: { app: App }) {
  const { layers } = app.popups;
  return (
    <>
      {layers.map((layer, place) => {
        // Of several popups, as of several works, only the newest is seen.
        const below = layers.some(({ kind }, other) => other > place && kind === layer.kind);
        if (layer.kind === "popup") return <PopupBox key={layer} app={app} popup={layer} below={below} />;
        if (layer.kind === "window") return <WindowBox key={layer} window={layer} />;
        return (
          <Dialog key={layer} class={below ? "busy below" : "busy"} aria-label={layer.text}>
            <p aria-busy="true">{layer.text}</p>
          </Dialog>
        );
      })}
      <MessageBar app={app} />
      <ToastList app={app} />
    </>
  );
}

function PopupBox({ app, popup, below }: { app: App; popup: Popup; below: boolean }) {
  const { title, subtitle, message, input, buttons, className = "" } = popup.request;
  const { View, ctrl } = popup;
  return (
    <Dialog class={`popup ${below ? "below" : ""} ${className}`} aria-label={title || undefined}>
      <form onSubmit={(event) => event.preventDefault()}>
        {title && (
          <header>
            <h2>{title}</h2>
            {subtitle && <p>{subtitle}</p>}
          </header>
        )}
        <div>
          {message && <Message text={message} />}
          {input && <Line input={input} label={title} />}
          {View && <View ctrl={ctrl as never} />}
        </div>
        {buttons.length > 0 && (
          <footer>
            {buttons.map((button) => (
              <button
                key={button}
                type={button.main ? "submit" : "button"}
                data-cancel={button.cancel || buttons.length === 1}
                onClick={() => app.popups.tap(popup, button)}
              >
                {button.text}
              </button>
            ))}
          </footer>
        )}
      </form>
    </Dialog>
  );
}

function Line({ input, label }: { input: PopupInput; label: string | undefined }) {
  const { type, placeholder, value, maxLength, digits } = input;
  return (
    <input
      inputMode={type}
      value={value}
      maxLength={maxLength}
      placeholder={placeholder}
      aria-label={label}
      autoComplete="off"
      onInput={({ currentTarget }) => {
        if (digits) currentTarget.value = currentTarget.value.replace(/\D/g, "");
        input.value = currentTarget.value;
      }}
    />
  );
}

function Message({ text }: { text: Text }) {
  if (!(text instanceof RichText)) return <p>{text}</p>;
  return <p>{text.runs.map((run) => (run.bold ? <b>{run.text}</b> : run.text))}</p>;
}

function WindowBox({ window: { View, ctrl } }: { window: Window }) {
  return <Dialog class="window">{View && <View ctrl={ctrl as never} />}</Dialog>;
}

function ToastList({ app: { toasts } }: { app: App }) {
  return (
    <div class="toasts" role="status">
      {toasts.shown.map((toast) => (
        <button type="button" key={toast} onClick={() => toasts.dismiss(toast)}>
          <b>{toast.title}</b>
          <br />
          {toast.message}
        </button>
      ))}
    </div>
  );
}

function MessageBar({ app: { snackbar } }: { app: App }) {
  const { visible, options } = snackbar;
  const { message, buttonName, buttonFunction = () => snackbar.hide() } = options;
  const { buttonColor = "#a1c2fa", messageColor = "white", textAlign = "left" } = options;
  return (
    <div class={visible ? "snackbar visible" : "snackbar"} role="status">
      <p style={{ color: messageColor, textAlign }}>{message}</p>
      {buttonName?.trim() && (
        <button type="button" style={{ color: buttonColor }} onClick={buttonFunction}>
          {buttonName}
        </button>
      )}
    </div>
  );
}

/** Open for as long as it is drawn. Escape taps the button that cancels, where there is one. */
function Dialog(props: DialogHTMLAttributes) {
  return <dialog {...props} ref={open} onCancel={cancel} onClose={reopen} />;
}

function open(dialog: HTMLDialogElement | null) {
  dialog?.showModal();
  return () => dialog?.close();
}

function cancel(event: TargetedEvent<HTMLDialogElement>): void {
  event.preventDefault();
  event.currentTarget.querySelector<HTMLButtonElement>("button[data-cancel]")?.click();
}

/** A browser closes a dialog at the second Escape, whatever the first one did. */
function reopen({ currentTarget: dialog }: TargetedEvent<HTMLDialogElement>): void {
  if (dialog.isConnected && !dialog.open) dialog.showModal();
}
