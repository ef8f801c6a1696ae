import type { App } from "../app";

export interface Toast {
  title: string;
  message: string;
}

/** Information at the head of the screen that goes by itself, or at a tap, and blocks nothing. */
export class Toasts {
  readonly shown: Toast[] = [];

  constructor(private readonly app: App) {}

  info(title: string, message: string): void {
    const toast = { title, message };
    this.shown.push(toast);
    // A long text stays for as long as it takes to read.
    this.app.platform.clock.after(Math.max(5000, message.length * 70), () => this.dismiss(toast));
  }

  dismiss(toast: Toast): void {
    const place = this.shown.indexOf(toast);
    if (place >= 0) this.shown.splice(place, 1);
  }
}
