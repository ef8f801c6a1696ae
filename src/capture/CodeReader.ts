import type { App } from "../app";
import type { Visit } from "../shell/Visit";
import type { CameraOptions } from "./BarcodeService";
import { Turns } from "./Turns";

/** The devices that read codes. */
export interface CodeSources {
  /**
   * The camera. It is closed while a code is being handled. Where there is none, as at a PC, a scanner that types takes
   * its place.
   */
  camera?: CameraOptions;
  /**
   * All scanners of this device, including `ct60` and `keys`. The value tells what happens to a code of the handheld's
   * own scanner that comes while another one is being handled: it waits, is dropped, or is handed over at once.
   */
  scanner?: "wait" | "drop" | "atOnce";
  /** The reader of the model CT60. It is released while a code is being handled. */
  ct60?: true;
  /**
   * A scanner that works as a keyboard: it types a code and Enter, outside text fields. Its codes wait. Enter alone is
   * an empty code.
   */
  keys?: true;
}

/**
 * Reads codes until the visit ends. The next code comes only when the last one is handled. So `onCode` must return a
 * promise for everything that it waits for, such as popups or a change of screen.
 */
export class CodeReader {
  /** Codes that have been read, but not handled yet. */
  readonly unread: string[] = [];
  private readonly turns = new Turns();
  private atWork = 0;
  private typed = "";
  private readonly from: CodeSources;

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    sources: CodeSources,
    private readonly onCode: (code: string, source: keyof CodeSources) => unknown,
  ) {
    const from: CodeSources = sources.scanner ? { ...sources, ct60: true, keys: true } : sources;
    this.from = from;
    this.start();
    if (from.scanner) this.register();
    if (from.keys || (from.camera && !app.platform.camera))
      visit.onEnd(app.platform.device.onKey((key) => this.press(key)));
    if (from.camera) visit.onEnd(() => app.barcodeService.cancel());
  }

  /** Whether a code is being handled. */
  get resting(): boolean {
    return this.atWork > 0;
  }

  /** Whether the search for a code is running: no popup tells its result yet. */
  get asking(): boolean {
    return this.resting && !this.app.popups.layers.length;
  }

  /** Runs the work of a button. No code can interrupt it or its popups. */
  rest<T>(work: () => Promise<T>): Promise<T> {
    return this.during(() => this.turns.take(work));
  }

  private async read(code: string, source: keyof CodeSources): Promise<void> {
    const { scanner } = this.from;
    const deal = async () => {
      if (this.visit.ended) return;
      try {
        await this.onCode(code, source);
      } catch (failure) {
        this.app.logService.error(failure);
      }
      this.unread.splice(this.unread.indexOf(code), 1);
    };
    if (this.visit.ended) return;
    this.app.idleWatcher.active();
    if (source === "scanner" && scanner === "drop" && this.resting) return;
    this.unread.push(code);
    await (source === "scanner" && scanner === "atOnce" ? this.during(deal) : this.rest(deal));
  }

  private async during<T>(work: () => Promise<T>): Promise<T> {
    if (!this.atWork++) this.stop();
    try {
      return await work();
    } finally {
      if (!--this.atWork && !this.visit.ended) this.start();
    }
  }

  private start(): void {
    const { camera, ct60 } = this.from;
    if (camera) this.app.barcodeService.init(([code = ""]) => void this.read(code, "camera"), camera);
    if (ct60) this.listenCT60Scanner();
  }

  private stop(): void {
    if (this.from.camera) this.app.barcodeService.cancel();
    if (this.from.ct60) this.disableCT60Scanner();
  }

  private register(): void {
    const { logService, platform } = this.app;
    const { scanner } = platform;
    if (!scanner) return;
    scanner.register(
      (code) => void this.read(code, "scanner"),
      (reason) => logService.warn(`Erro ao registrar Scanner: ${reason}`),
    );
    this.visit.onEnd(() =>
      scanner
        .unregister()
        .catch((reason) => logService.warn(`Erro ao remover callback do pluign do scanner: ${reason}`)),
    );
  }

  private get ct60() {
    const { ct60, device } = this.app.platform;
    return device.model === "CT60" ? ct60 : undefined;
  }

  /** Starts the reader. When the last screen has released it, it has to be claimed first. */
  private listenCT60Scanner(): void {
    const { fields, logService } = this.app;
    if (!this.ct60) return;
    if (fields.ct60ScannerStatus === "DISABLED") this.ct60.claim();
    this.ct60.listen(
      (code) => void this.read(code, "ct60"),
      (reason) => logService.error(reason),
    );
    fields.ct60ScannerStatus = "LISTENING";
  }

  private disableCT60Scanner(): void {
    if (!this.ct60) return;
    this.ct60.release();
    this.app.fields.ct60ScannerStatus = "DISABLED";
  }

  /** Collects typed characters, and takes the Enter at the end of a code: it would tap the button with the focus. */
  private press(key: string): boolean {
    const code = this.typed;
    if (key !== "Enter") {
      if (key.length > 1 || (key === " " && !code)) return false;
      this.typed += key;
      return true;
    }
    const source = this.from.keys ? "keys" : "camera";
    // An Enter without a code still taps the button of a popup. A camera never reads an empty code.
    if (!code && (source === "camera" || this.app.popups.layers.length)) return false;
    this.typed = "";
    void this.read(code, source);
    return code !== "";
  }
}
