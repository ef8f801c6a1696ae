import type { App } from "../app";
import { type Text, text } from "../shell/text";
import type { Visit } from "../shell/Visit";
import type { CodeReader } from "./CodeReader";

/**
 * Tells the operator which codes were not searched before he left the screen. He has heard the beep, and believes that
 * they are in the sale.
 */
export function tellUnread(app: App, visit: Visit, { unread }: CodeReader): void {
  const { alertService, platform, screens, userService } = app;
  const tell = () => {
    const codes = unread.filter(Boolean);
    const isAtWork = !screens.current?.visit.ended && userService.isAuthenticated();
    if (codes.length && isAtWork) alertService.warn(readAgain(codes));
  };
  // The goods of a sale that was given up must not be read for the next customer.
  const forget = () => void unread.splice(0);
  app.initCartObservers.add(forget);
  visit.onEnd(() => app.initCartObservers.remove(forget));
  // Waits a moment: a code that has opened the next screen is handled by then.
  visit.onEnd(() => platform.clock.after(0, tell));
}

/** Asks the operator to read these codes again. */
export function readAgain(codes: string[]): Text {
  return text`A consulta não terminou. Leia novamente:<br><b>${codes.join("\n")}</b>`;
}
