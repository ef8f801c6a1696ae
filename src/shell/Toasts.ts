import type { App } from "../app";
import type { Text } from "./text";

interface Toast {
  title: string;
  message: Text;
}

/** A short message below the screen's content. It disappears by itself or at a tap. A new one replaces the old one. */
export class Toasts {
  shown: Toast | undefined;

  constructor(private readonly app: App) {}

  info(title: string, message: Text): void {
    const toast = { title, message };
    this.shown = toast;
    // In milliseconds: long enough to read the text that is visible.
    const time = Math.min(Math.max(5000, `${message}`.length * 70), 10000);
    this.app.platform.clock.after(time, () => {
      if (this.shown === toast) this.shown = undefined;
    });
  }

  /** Handles a tap. If the text was cut off, a popup shows all of it. */
  dismiss(isCut: boolean): void {
    const { shown } = this;
    this.shown = undefined;
    if (shown && isCut) void this.app.alertService.alert(shown.title, shown.message);
  }
}
