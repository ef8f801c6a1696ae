import type { App } from "../../app";
import type { FileStore } from "../../platform/files";
import { SafeFile } from "../../platform/SafeFile";
import { toJson } from "../json";
import { protect, unprotect } from "../protectedText";

/** The name of an encrypted file, and the texts that the log has for it. */
export interface RecordFileTexts<T> {
  name: string;
  missing: string;
  unreadable: string;
  notCreated: string;
  notWritten: string;
  written(record: T): string;
}

/** The file exists, but no record can be read from it. */
export class DamagedRecordError extends Error {
  readonly kind = "DamagedRecordError";
  constructor(
    name: string,
    /** The file's text, if it could be decrypted. */
    readonly text: string | undefined,
  ) {
    super(`Não foi possível descriptografar o arquivo '${name}'.`);
  }
}

/** The record that should be read or updated does not exist. */
export class MissingRecordError extends Error {
  readonly kind = "MissingRecordError";
}

/** A record of the device, kept as JSON in an encrypted file. */
export class RecordFile<T extends object> {
  private readonly file: SafeFile;

  constructor(
    private readonly app: App,
    files: FileStore,
    folder: string,
    private readonly texts: RecordFileTexts<T>,
  ) {
    const path = folder + texts.name;
    this.file = new SafeFile(files, path, (message, error) => app.logService.error(message, error));
  }

  get name(): string {
    return this.texts.name;
  }

  exists(): Promise<boolean> {
    return this.file.exists();
  }

  /** Undefined when there is no file. */
  async readIfThere(): Promise<T | undefined> {
    try {
      return await this.file.read((text) => this.parse(text));
    } catch (error) {
      if (!(error instanceof DamagedRecordError)) this.app.logService.error(this.texts.unreadable, error);
      throw error;
    }
  }

  async read(): Promise<T> {
    const record = await this.readIfThere();
    if (!record) throw this.missing();
    return record;
  }

  /** Creates or replaces the file with the record as it is when the write starts. */
  async save(record: () => T): Promise<void> {
    await this.write(record, !(await this.file.exists()));
  }

  /** Writes the record into its file. Fails when there is no file yet. */
  async update(record: () => T): Promise<void> {
    if (!(await this.file.exists())) throw this.missing();
    await this.write(record, false);
  }

  remove(): Promise<void> {
    return this.file.remove();
  }

  private async write(record: () => T, isNew: boolean): Promise<void> {
    const { logService } = this.app;
    try {
      await this.file.write(() => protect(toJson(record())));
    } catch (error) {
      const failure = isNew ? this.texts.notCreated : this.texts.notWritten;
      logService.error(failure, error);
      throw new Error(failure, { cause: error });
    }
    if (isNew) logService.info(`Arquivo '${this.name}' criado.`);
    logService.info(this.texts.written(record()));
  }

  private missing(): Error {
    this.app.logService.error(this.texts.missing);
    return new MissingRecordError(this.texts.missing);
  }

  private parse(text: string): T {
    let plain: string | undefined;
    try {
      plain = unprotect(text);
      const record = JSON.parse(plain);
      if (typeof record === "object" && record !== null) return record;
    } catch {
      // Reported below.
    }
    throw new DamagedRecordError(this.name, plain);
  }
}
