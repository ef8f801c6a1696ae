import type { Ct60Reader, Scanner } from "../../src/platform/scanner";

type OnRead = (code: string) => void;

/** The scanner in a handheld. A test tells it what to read: `scanner.read("7891000100103")`. */
export class SimulatedScanner implements Scanner {
  /** The reason why it can't be used; empty when it can. */
  fault = "";
  private onRead: OnRead | undefined;

  get listens(): boolean {
    return this.onRead !== undefined;
  }

  read(code: string): void {
    this.onRead?.(code);
  }

  register(onRead: OnRead, onError: (reason: unknown) => void): void {
    if (this.fault) onError(this.fault);
    else this.onRead = onRead;
  }
  async unregister(): Promise<void> {
    this.onRead = undefined;
    if (this.fault) throw this.fault;
  }
}

/** The scanner of the model "CT60". It reads only while the app holds it. */
export class SimulatedCt60 implements Ct60Reader {
  private isHeld = true;
  private onRead: OnRead | undefined;

  get listens(): boolean {
    return this.isHeld && this.onRead !== undefined;
  }

  read(code: string): void {
    if (this.listens) this.onRead?.(code);
  }

  listen(onRead: OnRead): void {
    this.onRead = onRead;
  }
  claim(): void {
    this.isHeld = true;
  }
  release(): void {
    this.isHeld = false;
  }
}
