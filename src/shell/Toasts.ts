import type { App } from "../app";
import type { Text } from "./text";

interface Toast {
  title: string;
  message: Text;
}

/** A few lines below the screen's content that go by themselves, or at a tap. A new one takes the place of the old. */
export class Toasts {
  shown: Toast | undefined;

  constructor(private readonly app: App) {}

  info(title: string, message: Text): void {
    const toast = { title, message };
    this.shown = toast;
    // For as long as it takes to read what fits in.
    const time = Math.min(Math.max(5000, `${message}`.length * 70), 10000);
    this.app.platform.clock.after(time, () => {
      if (this.shown === toast) this.shown = undefined;
    });
  }

  /** At a tap: the whole text in a popup, when it did not fit in. */
  dismiss(isCut: boolean): void {
    const { shown } = this;
    this.shown = undefined;
    if (shown && isCut) void this.app.alertService.alert(shown.title, shown.message);
  }
}
