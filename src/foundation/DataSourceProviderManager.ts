import type { App } from "../app";

/** Keeps the configuration, the NSU record and the card activation on the device. */
export class DataSourceProviderManager {
  constructor(protected readonly app: App) {}
  async load(): Promise<void> {}
  async persist(): Promise<void> {}
  async remove(): Promise<void> {}
  async updateServConfigStorage(): Promise<void> {}
  async updateNSUStorage(): Promise<void> {}
  async checkNsuStorage(): Promise<unknown> {
    return undefined;
  }
  async updateEftActivationStorage(): Promise<void> {}
  async savePafFile(fileName: string, _content: Blob): Promise<string> {
    return fileName;
  }
  async saveCertificateFile(fileName: string, _content: string): Promise<string> {
    return fileName;
  }
  getCertificateAbsolutePath(fileName: string): string {
    return fileName;
  }
}
