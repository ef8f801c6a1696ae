import type { BatteryStatus, Device } from "../../src/platform/device";
import type { FileStore } from "../../src/platform/files";

/** A device whose events come from a test: `device.emit("battery", { level: 5, charging: false })`. */
export class SimulatedDevice implements Device {
  readonly keeps = ["battery", "model", "osVersion", "rooted", "uuid"];
  readonly onDevice: boolean;
  readonly rootFilePath: string | undefined;
  uuid = "0b8f6c1e-terminal-7";
  model = "Handheld";
  osVersion = "10";
  rooted = false;
  battery: BatteryStatus = { level: 80, charging: false };
  closed = false;
  copied = "";
  /** The device's files, as seen from a computer that is connected by cable. */
  files?: FileStore;
  private readonly handlers: { event: string; handler: (value: never) => void }[] = [];
  private keyHandlers: ((key: string) => boolean)[] = [];

  constructor(readonly platform: Device["platform"]) {
    this.onDevice = platform !== "browser";
    this.rootFilePath = this.onDevice ? "/storage/emulated/0/" : undefined;
  }

  emit(event: "battery", status: BatteryStatus): void;
  emit(event: "link", url: string): void;
  emit(event: "resume" | "backButton" | "activity"): void;
  emit(event: string, value?: unknown): void {
    if (event === "battery") this.battery = value as BatteryStatus;
    for (const each of [...this.handlers]) if (each.event === event) each.handler(value as never);
  }

  /** Presses a key outside text fields. Returns whether the app has taken it. */
  press(key: string): boolean {
    return this.keyHandlers.some((handler) => handler(key));
  }

  /** Types a code like a scanner that works as a keyboard. */
  type(code: string): void {
    for (const key of [...code, "Enter"]) this.press(key);
  }

  copy = async (text: string) => {
    this.copied = text;
  };
  appVersion = async () => "1.0.0";
  wifiAddress = async () => "192.168.0.17";
  mobileAddress = async () => Promise.reject(new Error("no mobile network"));
  isRooted = async () => this.rooted;

  onBattery = (handler: (status: BatteryStatus) => void) => {
    this.on("battery", handler);
    handler(this.battery);
  };
  onResume = (handler: () => void) => void this.on("resume", handler);
  onLink = (handler: (url: string) => void) => void this.on("link", handler);
  onBackButton = (handler: () => void) => void this.on("backButton", handler);
  onActivity = (handler: () => void) => this.on("activity", handler);
  onKey = (handler: (key: string) => boolean) => {
    this.keyHandlers = [handler, ...this.keyHandlers];
    return () => {
      this.keyHandlers = this.keyHandlers.filter((each) => each !== handler);
    };
  };

  hideSplash(): void {}
  exitApp(): void {
    this.closed = true;
  }

  private on(event: string, handler: (value: never) => void): () => void {
    const entry = { event, handler };
    this.handlers.push(entry);
    return () => void this.handlers.splice(this.handlers.indexOf(entry), 1);
  }
}
