import type { Camera, ScanOptions } from "../../src/platform/camera";
import type { Clock } from "../../src/platform/clock";

/** A camera that reads a code when a test says so: `camera.read("7891000100103")`. */
export class SimulatedCamera implements Camera {
  /** The options of the running scan; nothing while the preview is closed. */
  options: ScanOptions | undefined;
  /** The margins of the preview. */
  margins = "";
  private resting = false;
  private onRead: (read: string[]) => void = () => {};
  private lastRead = { code: "", at: 0 };

  constructor(private readonly clock: Clock) {}

  /** Holds a code before the camera for a moment. A closed camera reads nothing. */
  read(code: string): void {
    const at = this.clock.now().getTime();
    const { lastRead, options } = this;
    if (!options || this.resting) return;
    if (code === lastRead.code && at < lastRead.at + options.duplicateFilter) return;
    this.lastRead = { code, at };
    this.onRead([code, "EAN13"]);
  }

  /** Holds a code there until the app takes it, which closes the camera. */
  hold(code: string): void {
    const { options } = this;
    this.read(code);
    if (options && this.options === options)
      this.clock.after(options.duplicateFilter, () => this.options === options && this.read(code));
  }

  scan(options: ScanOptions, onRead: (read: string[]) => void): void {
    this.options = options;
    this.margins = options.portraitMargins;
    this.resting = false;
    this.onRead = onRead;
    this.lastRead = { code: "", at: 0 };
  }
  cancel(): void {
    this.options = undefined;
  }
  stop(): void {
    this.resting = true;
  }
  start(): void {
    this.resting = false;
  }
  resize(margins: string): void {
    this.margins = margins;
  }
}
