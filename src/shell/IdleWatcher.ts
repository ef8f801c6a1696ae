import type { App } from "../app";

/** Seconds without a touch after which the countdown starts. */
const IDLE = 5;

/** Raises "IdleTimeout" when the operator has been away for too long: once for each watch. */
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

  /** To be called when the setting has changed: it counts for a watch that runs, too. */
  reckonAnew(): void {
    if (this.stopWatching) this.wait();
  }

  /** True also when the timer could not run in time, as on a device that slept. */
  get expired(): boolean {
    return this.stopWatching !== undefined && this.rest() <= 0;
  }

  /** The operator is at work: also when he reads codes without touching the screen. */
  active(): void {
    // Whoever comes back to a device that slept too long finds the session over.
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
