import type { App } from "../app";
import { BaseConfig } from "./BaseConfig";
import { NSUControll } from "./NSUControll";

/** Holds the one live configuration; everybody reads it at the moment of use. */
export class ConfigService {
  readonly config = new BaseConfig();
  device = { lio: false };
  systemData: { currentQuorWebservicesHost?: string } = {};
  readonly nsuControll: NSUControll;

  constructor(app: App) {
    this.nsuControll = new NSUControll(app);
  }

  isConfigurationLoaded(): boolean {
    return this.config.configLoaded;
  }
  updateAppSettings(): void {}
  updateStorage(_newConfig: BaseConfig): void {}
}
