/**
 * The device's file store. Paths are absolute; every operation fails with the store's own error.
 * Records that must last are kept with `SafeFile` (SafeFile.ts), never with a bare `write`.
 */
export interface FileStore {
  exists(path: string): Promise<boolean>;
  /** Also makes the folders above it. A folder that exists stays as it is. */
  makeFolder(path: string): Promise<void>;
  readText(path: string): Promise<string>;
  readBytes(path: string): Promise<Uint8Array>;
  /**
   * Creates or replaces the file; makes its folder if somebody has deleted that. If the app dies meanwhile, the file
   * may hold only a part of the content.
   */
  write(path: string, content: string | Uint8Array): Promise<void>;
  /** Adds to the end of the file, which is created when missing, like its folder. */
  append(path: string, content: string | Uint8Array): Promise<void>;
  /** Replaces a file that exists at `to`, but not in one step. */
  move(from: string, to: string): Promise<void>;
  remove(path: string): Promise<void>;
  /** The names of the files and folders in a folder. */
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

/** Deletes a file; one that is already gone is no failure. */
export async function removeIfThere(files: FileStore, path: string): Promise<void> {
  try {
    await files.remove(path);
  } catch (error) {
    if (!(error instanceof FileNotFoundError)) throw error;
  }
}
