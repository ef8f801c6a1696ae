import type { Ct60Reader, Scanner } from "../../src/platform/scanner";

type OnRead = (code: string) => void;

/** The scanner in a handheld. It reads what it is told to: `scanner.read("7891000100103")`. */
export class SimulatedScanner implements Scanner {
  /** Why it can't be used. */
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

/** The same for the model "CT60", whose reader rests while the app does not hold it. */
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
