import type { NsuStorage } from "../NSUControll";

/** Stores the device's records between runs. An operation that fails logs the reason first. */
export interface DataSourceProvider {
  /** Prepares the storage for the other operations. */
  initialize(): Promise<void>;
  /** Converts the records of earlier versions. One that can't be converted is logged and doesn't stop the others. */
  doDataSourceMigration(): Promise<void>;
  /** Loads the stored records into the running app. When one can't be read, the others are loaded nevertheless. */
  load(): Promise<void>;
  /** Writes all records as the running app has them. */
  persist(): Promise<void>;
  updateServConfigStorage(): Promise<void>;
  updateNSUStorage(): Promise<void>;
  /** Returns the stored sale numbers; fails when there are none. */
  checkNsuStorage(): Promise<NsuStorage>;
  updateEftActivationStorage(): Promise<void>;
  /** Returns the file's path in a form for the operator. */
  savePafFile(fileName: string, content: Blob): Promise<string>;
  saveCertificateFile(fileName: string, content: string): Promise<string>;
  getCertificateAbsolutePath(fileName: string): string;
}

/** Waits for all tasks to end, then fails if one of them has failed. */
export async function allDone(tasks: Promise<unknown>[]): Promise<void> {
  await Promise.allSettled(tasks);
  await Promise.all(tasks);
}
