import type { App } from "../src/app";
import type { Popup } from "../src/shell/Popups";
import { settled } from "./devices/handClock";

/** The popup that the operator sees. */
export function popupOf(app: App): Popup {
  const popup = app.popups.layers.findLast((layer) => layer.kind === "popup");
  if (!popup) throw new Error("No popup is open");
  return popup;
}

/** Taps a button of that popup, and lets happen what follows. */
export async function tap(app: App, text: string): Promise<void> {
  const popup = popupOf(app);
  const button = popup.request.buttons.find((each) => each.text === text);
  if (!button) throw new Error(`No button ${text} in "${popup.request.title}"`);
  app.popups.tap(popup, button);
  await settled();
}
