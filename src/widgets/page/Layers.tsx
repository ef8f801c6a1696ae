import type { DialogHTMLAttributes } from "preact";
import type { App } from "../../app";
import type { Layer, Popup, PopupInput, Window } from "../../shell/Popups";
import { secret } from "../bind";
import { FaultGuard } from "./FaultGuard";
import { Words } from "./Words";

/** In milliseconds. Nobody can read a popup in less time. */
const READING = 400;

/** Everything above the screen: popups, windows and the busy overlay. */
export function Layers({ app }: { app: App }) {
  const { layers } = app.popups;
  return (
    <>
      {layers.map((layer, place) => {
        // Of several popups only the newest is visible. The same holds for busy overlays.
        const below = layers.some(({ kind }, other) => other > place && kind === layer.kind);
        const id = `layer-${place}`;
        if (layer.kind !== "busy")
          return (
            <FaultGuard key={layer} app={app} onFault={() => giveUp(app, layer)}>
              {layer.kind === "popup" ? (
                <PopupBox app={app} popup={layer} id={id} below={below} />
              ) : (
                <WindowBox app={app} window={layer} />
              )}
            </FaultGuard>
          );
        // All busy overlays above the same popup share one dialog, because each dialog that opens makes the browser lay
        // out the whole page.
        if (layers[place + 1]?.kind === "busy") return null;
        const ground = layers.slice(0, place).filter(({ kind }) => kind !== "busy");
        return (
          <Dialog
            key={ground.pop() ?? "screen"}
            app={app}
            layer={layer}
            class={below ? "busy below" : "busy"}
            aria-label={layer.text}
          >
            <p aria-busy="true">{layer.text}</p>
          </Dialog>
        );
      })}
    </>
  );
}

/**
 * Closes a popup or window that can't be drawn. The code that waits for its answer goes on as if the operator had
 * closed it.
 */
function giveUp(app: App, layer: Popup | Window): void {
  layer.close();
  app.alertService.error("Não foi possível mostrar esta janela. Tente novamente.");
}

interface PopupProps {
  app: App;
  popup: Popup;
  /** Connects the message with the popup for screen readers. */
  id: string;
  below: boolean;
}

function PopupBox({ app, popup, id, below }: PopupProps) {
  const { title, subtitle, message, input, buttons, className = "" } = popup.request;
  const { View, ctrl } = popup;
  return (
    <Dialog
      app={app}
      layer={popup}
      class={`popup ${below ? "below" : ""} ${className}`}
      aria-label={title || undefined}
      aria-describedby={id}
    >
      <form onSubmit={(event) => event.preventDefault()}>
        {title && (
          <header>
            <h2>{title}</h2>
            {subtitle && <p>{subtitle}</p>}
          </header>
        )}
        <div>
          {message && (
            <p id={id}>
              <Words text={message} />
            </p>
          )}
          {input && <Line input={input} title={title} />}
          {View && <View ctrl={ctrl as never} />}
        </div>
        {buttons.length > 0 && (
          <footer>
            {buttons.map((button) => (
              <button
                key={button}
                type={button.main ? "submit" : "button"}
                disabled={button.isDisabled?.()}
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

function Line({ input, title }: { input: PopupInput; title: string | undefined }) {
  const { type, label, placeholder, value, maxLength, digits } = input;
  return (
    <label>
      {label}
      <input
        {...(type === "password" ? secret : { inputMode: type, autoComplete: "off" })}
        value={value}
        maxLength={maxLength}
        placeholder={placeholder}
        aria-label={label ? undefined : title}
        onInput={({ currentTarget }) => {
          if (digits) currentTarget.value = currentTarget.value.replace(/\D/g, "");
          input.value = currentTarget.value;
        }}
      />
    </label>
  );
}

function WindowBox({ app, window }: { app: App; window: Window }) {
  const { View, ctrl } = window;
  return (
    <Dialog app={app} layer={window} class="window">
      {View && <View ctrl={ctrl as never} />}
    </Dialog>
  );
}

interface DialogProps extends DialogHTMLAttributes {
  app: App;
  layer: Layer;
}

/** A dialog that is open as long as it is drawn. */
function Dialog({ app, layer, ...props }: DialogProps) {
  const { popups } = app;
  // The dialog of a busy overlay may serve the next one.
  const isOver = () => layer.kind !== "busy" && !popups.layers.includes(layer);
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: keys click the buttons inside
    <dialog
      {...props}
      ref={open}
      onClick={({ currentTarget: dialog }) => {
        // Closes at once, without waiting until everything is drawn: so the elements below can be used again.
        if (isOver()) dialog.close();
      }}
      onCancel={(event) => {
        event.preventDefault();
        popups.cancel(layer);
      }}
      onClose={({ currentTarget: dialog }) => {
        // Browsers close a dialog at the second Escape, even if the first one was refused.
        if (!isOver() && dialog.isConnected && !dialog.open) dialog.showModal();
      }}
    />
  );
}

/** Where the operator goes on after a popup, when `before` had the focus below it. */
function placeAfter(before: HTMLElement | null): HTMLElement | undefined {
  const starts = document.querySelectorAll<HTMLElement>("h1, [autofocus]");
  const start = starts[starts.length - 1];
  // Another screen has opened meanwhile.
  if (!before?.isConnected) return start;
  if (before !== document.body && !before.matches(":disabled")) return before;
  // A main button that is off waits for a text, such as the password after a wrong one.
  const form = start?.closest("form");
  if (!form?.querySelector("[type=submit]:disabled")) return undefined;
  return [...form.querySelectorAll<HTMLInputElement>("input:not([readonly])")].find(({ value }) => !value);
}

function open(dialog: HTMLDialogElement | null) {
  const before = document.activeElement as HTMLElement | null;
  dialog?.showModal();
  const opened = performance.now();
  dialog?.addEventListener("keydown", (event) => {
    // Ignores an early Enter. The operator was still typing when the message came, and has not read it.
    const isTooEarly = event.timeStamp - opened < READING && event.target instanceof HTMLButtonElement;
    if (event.key === "Enter" && isTooEarly) event.preventDefault();
  });
  return () => {
    dialog?.close();
    const goBack = () => {
      if (document.activeElement !== document.body) return;
      placeAfter(before)?.focus({ preventScroll: true });
    };
    // In older browsers nothing has the focus now, so typed characters, such as a scanner's, would be lost.
    goBack();
    // A popup below becomes visible, and can take the focus, only when everything is drawn.
    queueMicrotask(goBack);
  };
}
