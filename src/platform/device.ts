/** What the app knows of the machine it runs on, and what it may ask of it. */
export interface Device {
  /** The phone or terminal container in which the app normally runs; false in a plain browser. */
  readonly onDevice: boolean;
  readonly platform: "Android" | "iOS" | "browser";
  readonly uuid?: string | undefined;
  readonly model?: string | undefined;
  readonly osVersion?: string | undefined;
  /** Where the app's folders live: external storage root on Android, documents folder elsewhere. */
  readonly rootFilePath?: string | undefined;

  /** Where the operator can paste it. */
  copy(text: string): Promise<void>;
  appVersion(): Promise<string>;
  wifiAddress(): Promise<string>;
  mobileAddress(): Promise<string>;
  isRooted(): Promise<boolean>;

  onBattery(handler: (status: BatteryStatus) => void): void;
  /** The app came back from the background. */
  onResume(handler: () => void): void;
  /** The app was opened through its own link. */
  onLink(handler: (url: string) => void): void;
  /** Takes over the hardware back button. */
  onBackButton(handler: () => void): void;
  /** A touch, key or scroll of the operator. */
  onActivity(handler: () => void): () => void;
  /** A key that is pressed outside fields. The newest handler is asked first: it takes the key or leaves it to the others. */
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
