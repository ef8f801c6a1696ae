import type { App } from "../app";

/** In seconds. The countdown starts after this time without a touch. */
const IDLE = 5;

/** Emits "IdleTimeout", once for each watch, when the operator has been away for too long. */
export class IdleWatcher {
  private lastActivity = 0;
  private stopWatching: (() => void) | undefined;
  private stopTimer: (() => void) | undefined;

  constructor(private readonly app: App) {}

  watch(): void {
    this.unwatch();
    this.stopWatching = this.app.platform.device.onActivity(() => this.active());
    this.lastActivity = this.now();
    this.wait();
  }

  unwatch(): void {
    this.stopWatching?.();
    this.stopTimer?.();
    this.stopWatching = undefined;
  }

  /** Applies a changed time limit to a running watch. */
  reckonAnew(): void {
    if (this.stopWatching) this.wait();
  }

  /** Whether the time is over. The timer may be late, for example on a device that slept. */
  get expired(): boolean {
    return this.stopWatching !== undefined && this.rest() <= 0;
  }

  /** Called whenever the operator does something. Codes that are read and payments count, too, even without a touch. */
  active(): void {
    // After a device has slept for too long, the first touch finds that the session is over.
    if (this.expired) this.expire();
    else this.lastActivity = this.now();
  }

  private wait(): void {
    this.stopTimer?.();
    this.stopTimer = this.app.platform.clock.after(this.rest(), () => {
      if (this.expired) this.expire();
      else this.wait();
    });
  }

  private expire(): void {
    this.unwatch();
    this.app.events.emit("IdleTimeout");
  }

  /** Milliseconds until the session is over. */
  private rest(): number {
    const { application_idle_timeout: countdown } = this.app.configService.config.business;
    return this.lastActivity + (IDLE + countdown) * 1000 - this.now();
  }

  private now(): number {
    return this.app.platform.clock.now().getTime();
  }
}
