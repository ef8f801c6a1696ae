/**
 * The kit of the sled on which the handheld sits: it reads tags and barcodes, and rewrites tags. It also drives the
 * handheld's own scanner. What it says, failures too, are texts in JSON.
 */
export interface Sled {
  /** The power is that of the antenna. */
  connect(reader: SledReader, power?: number): Promise<void>;
  disconnect(): Promise<void>;
  /** The first answer accepts or refuses the start; more follow until the next start. */
  startReading(onMessage: SledChannel, onError: SledChannel): void;
  /** The same, with one answer for each of these tags, whose EPCs stand between commas. */
  changeEPCHeader(epcs: string, header: string, onMessage: SledChannel, onError: SledChannel): void;
  /** Answered among the messages of whatever was started last. */
  setPower(power: number): void;
}

export type SledReader = "SLED_RFID" | "SLED_SCANNER" | "ANDROID_SCANNER";
export type SledChannel = (text: string) => void;

export interface SledMessage {
  command: "reading" | "power" | "changeEPCHeader" | "triggerEvent";
  /** A `SledReading` or a `SledHeaderChangeResult` in JSON, or the trigger's new status. */
  data?: string;
}

export interface SledError {
  command: "connect" | "reading" | "power" | "changeEPCHeader" | "sledRemoved";
  /** "-32": no reader, or a tag out of reach; "-4": busy, for the trigger is pressed; "-99": the scanner can't read. */
  errorCode: string;
  message: string;
  /** A `SledHeaderChangeResult` in JSON, when it is about one tag. */
  data?: string;
}

export interface SledReading {
  /** The tag's EPC, or the barcode. */
  raw: string;
  /** Of a tag only. */
  productCode: string;
}

export interface SledHeaderChangeResult {
  originalEPC: string;
  /** "OK", "ERROR", or whatever else the kit has to say. */
  status: string;
}
