import { type FileStore, removeIfThere } from "./files";

/**
 * A text file that is never half written: a process that dies at any moment leaves the old content or the new. Reads
 * and writes wait for each other, so there must be only one object for each file.
 */
export class SafeFile {
  /** Why the file's content can't be parsed, if the last `read` found so. */
  damage: unknown;
  private turn: Promise<unknown> = Promise.resolve();
  private waiting?: { makeContent: () => string; written: Promise<void> } | undefined;

  constructor(
    private readonly files: FileStore,
    readonly path: string,
    /** Called when damaged content was moved aside. The message names the file that now holds it. */
    private readonly report: (message: string, error: unknown) => void,
  ) {}

  /**
   * Returns the parsed content; undefined when there is no file. When `parse` fails, the previous content takes the
   * file's place. When that can't be parsed either, the first error is thrown and both files stay until the next write:
   * the build of the app that wrote them may be able to read them.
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
   * Creates or replaces the file. `makeContent` is called when the write starts. Requests that come while another write
   * runs share the next one, with the latest `makeContent`.
   */
  write(makeContent: () => string): Promise<void> {
    if (this.waiting) {
      this.waiting.makeContent = makeContent;
      return this.waiting.written;
    }
    const request = { makeContent, written: Promise.resolve() };
    // Requests share this write until its turn comes. After that the next one starts its own, even if this one can't
    // begin.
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
    // A write that is requested from now on must run after the deletion.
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

  /** On a full device, deletes the previous copy to make room: it is needed only when content gets damaged. */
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
   * Puts the file named "next" in place. Only complete content gets this name, so this also finishes the write of a
   * process that died. A file is never moved onto another, because some file stores delete the target first.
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

  /**
   * The file's path with another extension, so that a watcher of the folder doesn't take these files for the real one.
   */
  private beside(extension: string): string {
    return this.path.replace(/\.\w+$/, `.${extension}`);
  }
}
