/**
 * The kit of the sled on which the handheld sits: it reads tags and barcodes, and rewrites tags. It also drives the
 * handheld's own scanner. All its messages and errors are texts in JSON.
 */
export interface Sled {
  /** `power` sets the strength of the antenna. */
  connect(reader: SledReader, power?: number): Promise<void>;
  disconnect(): Promise<void>;
  /** The first answer says whether the sled has started to read. More follow until it starts something else. */
  startReading(onMessage: SledChannel, onError: SledChannel): void;
  /**
   * Rewrites the headers of the tags with these EPCs, which are separated by commas. The first answer says whether the
   * sled has started; then comes one answer for each tag.
   */
  changeEPCHeader(epcs: string, header: string, onMessage: SledChannel, onError: SledChannel): void;
  /** The answer comes on the channels of the operation that was started last. */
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
  /**
   * "-32": no reader, or a tag out of reach; "-4": busy, because the trigger is pressed; "-99": the scanner can't read.
   */
  errorCode: string;
  message: string;
  /** A `SledHeaderChangeResult` in JSON, when the error concerns one tag. */
  data?: string;
}

export interface SledReading {
  /** The tag's EPC, or the barcode. */
  raw: string;
  /** Only tags have one. */
  productCode: string;
}

export interface SledHeaderChangeResult {
  originalEPC: string;
  /** "OK", "ERROR", or another text of the kit. */
  status: string;
}
