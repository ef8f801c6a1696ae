import type { App } from "../src/app";
import type { Popup } from "../src/shell/Popups";
import { settled } from "./devices/handClock";

/** The popup on top, which the operator sees. */
export function popupOf(app: App): Popup {
  const popup = app.popups.layers.findLast((layer) => layer.kind === "popup");
  if (!popup) throw new Error("No popup is open");
  return popup;
}

/** Taps a button of this popup, and waits for all that follows. */
export async function tap(app: App, text: string): Promise<void> {
  const popup = popupOf(app);
  const button = popup.request.buttons.find((each) => each.text === text);
  if (!button) throw new Error(`No button ${text} in "${popup.request.title}"`);
  app.popups.tap(popup, button);
  await settled();
}
