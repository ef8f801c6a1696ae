/** What the app can find out about its device, and what it can ask the device to do. */
export interface Device {
  /** True in the shell of a phone or terminal; false in a plain browser. */
  readonly onDevice: boolean;
  readonly platform: "Android" | "iOS" | "browser";
  readonly uuid?: string | undefined;
  readonly model?: string | undefined;
  readonly osVersion?: string | undefined;
  /** Where the app's folders live: external storage root on Android, documents folder elsewhere. */
  readonly rootFilePath?: string | undefined;

  /** Copies the text to the clipboard. */
  copy(text: string): Promise<void>;
  appVersion(): Promise<string>;
  wifiAddress(): Promise<string>;
  mobileAddress(): Promise<string>;
  isRooted(): Promise<boolean>;

  onBattery(handler: (status: BatteryStatus) => void): void;
  /** Calls back when the app returns from the background. */
  onResume(handler: () => void): void;
  /** Calls back when the app is opened through its own link. */
  onLink(handler: (url: string) => void): void;
  /** Takes over the hardware back button. */
  onBackButton(handler: () => void): void;
  /** Calls back when the operator touches, types or scrolls. The result stops it. */
  onActivity(handler: () => void): () => void;
  /**
   * Calls back for a key that is pressed outside of fields. The newest handler is asked first: it returns true to take
   * the key, or false to leave it to the others. The result removes the handler.
   */
  onKey(handler: (key: string) => boolean): () => void;

  /** Absent where an app cannot close itself. */
  exitApp?(): void;
  hideSplash?(): void;
  defaultStatusBar?(): void;
  hideKeyboardBar?(): void;
}

export interface BatteryStatus {
  /** In percent. */
  level: number;
  charging: boolean;
}
