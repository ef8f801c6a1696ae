/** Reads codes with the device's camera. Its preview lies over the screen, within margins. */
export interface Camera {
  /**
   * Opens the preview and reports every read until it is cancelled: a list with the code's text first, then its kind. A
   * code that still lies there since the last scan is reported only after it was taken away.
   */
  scan(options: ScanOptions, onRead: (read: string[]) => void): void;
  cancel(): void;
  /** Pauses the camera without ending the scan. */
  stop(): void;
  start(): void;
  resize(margins: string, seconds: number): void;
}

/** For kinds of code that are not named, the kit decides whether it reads them. */
export interface ScanOptions extends Partial<Record<CodeKind, boolean>> {
  beep: boolean;
  /** The time in milliseconds in which the same code is not reported again. */
  duplicateFilter: number;
  /** Keeps reading after the first code. */
  continuous: boolean;
  /** Left, top, right and bottom, in points, as "0/44/0/300". */
  portraitMargins: string;
  aimingGuide: "laser";
  /** The part of the preview in which codes are looked for; all of it when absent. */
  hotSpotHeight?: number | undefined;
  torch: boolean;
}

type CodeKind =
  "qrCode" | "dataMatrix" | "pdf417" | "itf" | "code39" | "code128" | "upcE" | "ean8" | "ean13Upca";
