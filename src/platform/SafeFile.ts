import { type FileStore, removeIfThere } from "./files";

/**
 * A text file that is never lost halfway: a process that dies at any moment leaves the old content or the
 * new. Reads and writes of the file wait for each other, so there must be one object for each file.
 */
export class SafeFile {
  /** What is wrong with the content, as far as a `read` has found out. */
  damage: unknown;
  private turn: Promise<unknown> = Promise.resolve();
  private waiting?: { makeContent: () => string; written: Promise<void> } | undefined;

  constructor(
    private readonly files: FileStore,
    readonly path: string,
    /** Told when damaged content made room for other, and under which name it is kept. */
    private readonly report: (message: string, error: unknown) => void,
  ) {}

  /**
   * The content as `parse` understands it; undefined when there is no file. What `parse` fails on is damaged, and the
   * content before it takes its place. When that is no use either, the failure of `parse` is thrown, and both stay
   * until new content is written: the build of the app that wrote them may be able to read them.
   */
  read<T>(parse: (text: string) => T): Promise<T | undefined> {
    return this.inTurn(async () => {
      this.damage = undefined;
      for (const path of [this.path, this.beside("previous")]) {
        if (!(await this.files.exists(path))) break;
        const text = await this.files.readText(path);
        let content: T;
        try {
          content = parse(text);
        } catch (error) {
          this.damage ??= error;
          continue;
        }
        if (path !== this.path) {
          await this.files.move(path, this.beside("next"));
          await this.putNextInPlace();
        }
        return content;
      }
      if (this.damage) throw this.damage;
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
      await this.writeDraft(request.makeContent());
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

  /** On a full device the copy before this one makes room: it is there only for content that gets damaged. */
  private async writeDraft(content: string): Promise<void> {
    const write = () => this.files.write(this.beside("draft"), content);
    try {
      await write();
    } catch {
      await removeIfThere(this.files, this.beside("previous"));
      await write();
    }
  }

  /**
   * Only whole content is ever named "next", so this also ends what a process that died has begun. No file is
   * moved onto another: some file stores delete the other first.
   */
  private async putNextInPlace(): Promise<void> {
    if (!(await this.files.exists(this.beside("next")))) return;
    if (await this.files.exists(this.path)) {
      await removeIfThere(this.files, this.beside("previous"));
      if (this.damage) await this.keepAside();
      else await this.files.move(this.path, this.beside("previous"));
    }
    await this.files.move(this.beside("next"), this.path);
  }

  private async keepAside(): Promise<void> {
    let number = 1;
    while (await this.files.exists(this.beside(`damaged${number}`))) number++;
    const aside = this.beside(`damaged${number}`);
    await this.files.move(this.path, aside);
    this.report(`Arquivo '${this.path}' danificado, guardado como '${aside}'.`, this.damage);
    this.damage = undefined;
  }

  /** The extension goes: whoever watches the folder for the file must not take these for it. */
  private beside(extension: string): string {
    return this.path.replace(/\.\w+$/, `.${extension}`);
  }
}
