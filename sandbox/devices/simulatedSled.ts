import type { Clock } from "../../src/platform/clock";
import type {
  Sled,
  SledChannel,
  SledError,
  SledHeaderChangeResult,
  SledMessage,
  SledReader,
  SledReading,
} from "../../src/platform/sled";

/** Headers of tags that set off the store's alarm, and of those that don't. */
export const ALARM_ON = "E28";
export const ALARM_OFF = "E20";

/** The time for reading one tag. */
const TAG_MS = 200;
const LATE_MS = 40_000;

export interface Tag {
  epc: string;
  /** The tag is within the sled's reach. */
  near: boolean;
}

interface Stream {
  isReading: boolean;
  say: SledChannel;
  fail: SledChannel;
}

/**
 * The sled below the handheld, and the goods with tags around it. `sled.press()` reads the tags that are near, again and
 * again until `sled.release()`; `sled.scan("7891000100103")` reads a barcode.
 */
export class SimulatedSled implements Sled {
  readonly keeps = ["tags", "isOn", "mood"];
  /** The tags in the shop. One is near; the others can be moved there. */
  tags = ["1001", "1001", "1002", "1008", "2001", "3002", "9999"].map(
    (productCode, place): Tag => ({ epc: epcOf(productCode, place + 1), near: place === 0 }),
  );
  isOn = true;
  /** "late": its answers take 40 seconds. */
  mood: "ready" | "late" | "silent" | "refusing" = "ready";
  /** The error code when it refuses a command. */
  refusal = "-7";
  isPressed = false;
  power = 0;
  /** The kind of reader as which the app has connected it. */
  reader: SledReader | undefined;
  private stream: Stream | undefined;
  private stopReading = () => {};

  constructor(private readonly clock: Clock) {}

  press(): void {
    this.isPressed = true;
    this.say({ command: "triggerEvent", data: "TRIGGER_PRESSED" });
    this.readTags();
    this.stopReading = this.clock.every(TAG_MS, () => this.readTags());
  }
  release(): void {
    this.isPressed = false;
    this.stopReading();
    this.say({ command: "triggerEvent", data: "TRIGGER_RELEASED" });
  }

  /** Whether it is reading barcodes. */
  get listens(): boolean {
    return this.stream?.isReading === true && this.reader !== "SLED_RFID";
  }
  scan(code: string): void {
    if (this.listens) this.tell({ raw: code, productCode: "" });
  }

  takeOff(): void {
    const { stream } = this;
    this.isOn = false;
    this.letGo();
    stream?.fail(error("sledRemoved", "", "SLED removido do aparelho."));
  }
  putOn(): void {
    this.isOn = true;
  }

  async connect(reader: SledReader, power = 0): Promise<void> {
    await this.agree("connect");
    this.reader = reader;
    this.power = power;
  }
  async disconnect(): Promise<void> {
    await this.think();
    this.letGo();
  }

  startReading(say: SledChannel, fail: SledChannel): void {
    void this.begin("reading", { isReading: true, say, fail });
  }
  changeEPCHeader(epcs: string, header: string, say: SledChannel, fail: SledChannel): void {
    const stream = { isReading: false, say, fail };
    void this.begin("changeEPCHeader", stream).then(() => this.rewrite(epcs.split(","), header, stream));
  }

  setPower(power: number): void {
    const { stream } = this;
    this.agree("power").then(
      () => {
        this.power = power;
        this.say({ command: "power" });
      },
      (failure) => stream?.fail(failure),
    );
  }

  private async begin(command: SledError["command"], stream: Stream): Promise<void> {
    try {
      await this.agree(command);
      this.stream = stream;
      stream.say("{}");
    } catch (failure) {
      stream.fail(String(failure));
    }
  }

  private async rewrite(epcs: string[], header: string, stream: Stream): Promise<void> {
    for (const originalEPC of epcs) {
      await this.wait(TAG_MS);
      if (this.stream !== stream || this.mood === "silent") return;
      const tag = this.tags.find(({ epc, near }) => near && epc === originalEPC);
      const result: SledHeaderChangeResult = { originalEPC, status: tag ? "OK" : "ERROR" };
      const data = JSON.stringify(result);
      if (tag) {
        tag.epc = header + tag.epc.slice(header.length);
        this.say({ command: "changeEPCHeader", data });
      } else stream.fail(error("changeEPCHeader", "-32", "Etiqueta fora de alcance.", data));
    }
  }

  private readTags(): void {
    if (this.reader !== "SLED_RFID" || !this.stream?.isReading) return;
    for (const { epc, near } of this.tags) if (near) this.tell({ raw: epc, productCode: productOf(epc) });
  }

  private tell(reading: SledReading): void {
    this.say({ command: "reading", data: JSON.stringify(reading) });
  }
  private say(message: SledMessage): void {
    if (this.mood !== "silent") this.stream?.say(JSON.stringify(message));
  }

  private letGo(): void {
    this.reader = undefined;
    this.stream = undefined;
  }

  /** Throws the reason when the sled does not follow the command. */
  private async agree(command: SledError["command"]): Promise<void> {
    await this.think();
    if (!this.isOn) throw error(command, "-32", "Leitor não conectado.");
    if (this.mood === "refusing") throw error(command, this.refusal, "Leitor indisponível.");
    if (command === "changeEPCHeader" && this.isPressed) throw error(command, "-4", "Solte o gatilho.");
  }

  private async think(): Promise<void> {
    if (this.mood === "late") await this.wait(LATE_MS);
    if (this.mood === "silent") await new Promise(() => {});
  }
  private wait(ms: number): Promise<void> {
    return new Promise((go) => this.clock.after(ms, go));
  }
}

/**
 * Makes the code of a tag: the header, one character, the product's code in 12 hexadecimal digits, and 8 digits for the
 * piece.
 */
export function epcOf(productCode: string, piece = 1, header = ALARM_ON): string {
  const digits = (number: number, length: number) => number.toString(16).toUpperCase().padStart(length, "0");
  return `${header}0${digits(Number(productCode), 12)}${digits(piece, 8)}`;
}

export function productOf(epc: string): string {
  return String(Number.parseInt(epc.slice(4, 16), 16));
}

function error(command: SledError["command"], errorCode: string, message: string, data?: string): string {
  const record: SledError = { command, errorCode, message, ...(data && { data }) };
  return JSON.stringify(record);
}
