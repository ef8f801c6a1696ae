import type { NsuStorage } from "../NSUControll";

/** Where a device keeps its records between runs. Every operation fails with the reason, after logging it. */
export interface DataSourceProvider {
  /** Makes ready what the other operations need. */
  initialize(): Promise<void>;
  /** Brings over what earlier versions stored. What can't be brought over is logged, and stops nothing. */
  doDataSourceMigration(): Promise<void>;
  /** Puts the stored records into the running app. What can be read counts, even when the rest fails. */
  load(): Promise<void>;
  /** Writes all records as the running app has them. */
  persist(): Promise<void>;
  updateServConfigStorage(): Promise<void>;
  updateNSUStorage(): Promise<void>;
  /** The stored numbering; fails when there is none. */
  checkNsuStorage(): Promise<NsuStorage>;
  updateEftActivationStorage(): Promise<void>;
  /** The result tells the operator where the file is. */
  savePafFile(fileName: string, content: Blob): Promise<string>;
  saveCertificateFile(fileName: string, content: string): Promise<string>;
  getCertificateAbsolutePath(fileName: string): string;
}

/** Lets every task come to its end, then fails when one of them failed. */
export async function allDone(tasks: Promise<unknown>[]): Promise<void> {
  await Promise.allSettled(tasks);
  await Promise.all(tasks);
}
