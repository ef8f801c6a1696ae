/** The device's file store. Paths are absolute; every operation fails with the store's own error. */
export interface FileStore {
  exists(path: string): Promise<boolean>;
  makeFolder(path: string): Promise<void>;
  readText(path: string): Promise<string>;
  readBytes(path: string): Promise<Uint8Array>;
  /** Creates or replaces the file. Not safe against a sudden end: see `SafeFile` for what must last. */
  write(path: string, content: string | Uint8Array): Promise<void>;
  append(path: string, text: string): Promise<void>;
  /** Puts a file in another's place in one step. */
  move(from: string, to: string): Promise<void>;
  remove(path: string): Promise<void>;
  list(folder: string): Promise<string[]>;
  size(path: string): Promise<number>;
}

/** The file or folder asked for is not there; any other failure is something else. */
export class FileNotFoundError extends Error {
  readonly kind = "FileNotFoundError";
  constructor(readonly path: string) {
    super(`Arquivo não encontrado: ${path}`);
  }
}
