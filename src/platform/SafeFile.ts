import { type FileStore, removeIfThere } from "./files";

/**
 * A text file that is never lost halfway: a process that dies at any moment leaves the old content or the
 * new. Reads and writes of the file wait for each other, so there must be one object for each file.
 */
export class SafeFile {
  private turn: Promise<unknown> = Promise.resolve();
  private waiting?: { makeContent: () => string; written: Promise<void> } | undefined;

  constructor(
    private readonly files: FileStore,
    readonly path: string,
    /** Told when damaged content was found, and under which name it is kept. */
    private readonly report: (message: string, error: unknown) => void,
  ) {}

  /**
   * The content as `parse` understands it; undefined when there is no file. What `parse` fails on is damaged:
   * it is reported, kept aside, and the content before it takes its place. When that is no use either, the
   * failure of `parse` is thrown.
   */
  read<T>(parse: (text: string) => T): Promise<T | undefined> {
    return this.inTurn(async () => {
      let damage: { error: unknown } | undefined;
      while (await this.files.exists(this.path)) {
        const text = await this.files.readText(this.path);
        try {
          return parse(text);
        } catch (error) {
          damage ??= { error };
          await this.keepAside(error);
        }
      }
      if (damage) throw damage.error;
      return undefined;
    });
  }

  /**
   * Creates or replaces the file with what `makeContent` gives when the write starts. Requests that come
   * while another write runs share the next one.
   */
  write(makeContent: () => string): Promise<void> {
    if (this.waiting) {
      this.waiting.makeContent = makeContent;
      return this.waiting.written;
    }
    const request = { makeContent, written: Promise.resolve() };
    // Also when the write then can't even begin: the next one tries again.
    void this.turn.then(() => {
      if (this.waiting === request) this.waiting = undefined;
    });
    request.written = this.inTurn(async () => {
      await this.files.write(this.beside("draft"), request.makeContent());
      await this.files.move(this.beside("draft"), this.beside("next"));
      await this.putNextInPlace();
    });
    this.waiting = request;
    return request.written;
  }

  exists(): Promise<boolean> {
    return this.inTurn(() => this.files.exists(this.path));
  }

  /** Deletes the file; one that is already gone is no failure. */
  remove(): Promise<void> {
    // A write asked for from here on comes after the deletion.
    this.waiting = undefined;
    return this.inTurn(async () => {
      await removeIfThere(this.files, this.beside("previous"));
      await removeIfThere(this.files, this.path);
    });
  }

  private inTurn<T>(work: () => Promise<T>): Promise<T> {
    const result = this.turn.then(async () => {
      await this.putNextInPlace();
      return work();
    });
    this.turn = result.catch(() => {});
    return result;
  }

  /**
   * Only whole content is ever named "next", so this also ends what a process that died has begun. No file is
   * moved onto another: some file stores delete the other first.
   */
  private async putNextInPlace(): Promise<void> {
    if (!(await this.files.exists(this.beside("next")))) return;
    if (await this.files.exists(this.path)) {
      await removeIfThere(this.files, this.beside("previous"));
      await this.files.move(this.path, this.beside("previous"));
    }
    await this.files.move(this.beside("next"), this.path);
  }

  private async keepAside(error: unknown): Promise<void> {
    let number = 1;
    while (await this.files.exists(this.beside(`damaged${number}`))) number++;
    const aside = this.beside(`damaged${number}`);
    if (await this.files.exists(this.beside("previous"))) {
      await this.files.move(this.beside("previous"), this.beside("next"));
    }
    await this.files.move(this.path, aside);
    this.report(`Arquivo '${this.path}' danificado, guardado como '${aside}'.`, error);
    await this.putNextInPlace();
  }

  /** The extension goes: whoever watches the folder for the file must not take these for it. */
  private beside(extension: string): string {
    return this.path.replace(/\.\w+$/, `.${extension}`);
  }
}
