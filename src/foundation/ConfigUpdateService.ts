import type { App } from "../app";

/** A configuration key and its value, as the back office sends them. */
export interface ConfigParameter {
  fqdn: string;
  value: unknown;
}

/** Turns a device into a configured terminal. */
export class ConfigUpdateService {
  constructor(protected readonly app: App) {}
  async loadBaseConfigurations(): Promise<void> {}
  async loadAppConfigurations(): Promise<ConfigParameter[]> {
    return [];
  }
  loadParameters(_parameters: ConfigParameter[]): void {}
  async nextNsu(): Promise<void> {}
}
