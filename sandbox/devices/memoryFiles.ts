import { FileNotFoundError, type FileStore } from "../../src/platform/files";

/** A device's file store that lives as long as the test: give the same one to the next app after a "restart". */
export class MemoryFiles implements FileStore {
  readonly files = new Map<string, Uint8Array>();
  readonly folders = new Set<string>();

  async exists(path: string): Promise<boolean> {
    return this.files.has(path) || this.folders.has(tidy(path));
  }
  async makeFolder(path: string): Promise<void> {
    this.folders.add(tidy(path));
  }
  async readText(path: string): Promise<string> {
    return new TextDecoder().decode(await this.readBytes(path));
  }
  async readBytes(path: string): Promise<Uint8Array> {
    const content = this.files.get(path);
    if (!content) throw new FileNotFoundError(path);
    return content;
  }
  async write(path: string, content: string | Uint8Array): Promise<void> {
    this.files.set(path, typeof content === "string" ? new TextEncoder().encode(content) : content);
  }
  async append(path: string, text: string): Promise<void> {
    const old = this.files.has(path) ? await this.readText(path) : "";
    await this.write(path, old + text);
  }
  async move(from: string, to: string): Promise<void> {
    const content = await this.readBytes(from);
    this.files.delete(from);
    this.files.set(to, content);
  }
  async remove(path: string): Promise<void> {
    if (!this.files.delete(path)) throw new FileNotFoundError(path);
  }
  async list(folder: string): Promise<string[]> {
    const start = `${tidy(folder)}/`;
    return [...this.files.keys()]
      .filter((path) => path.startsWith(start))
      .map((path) => path.slice(start.length));
  }
  async size(path: string): Promise<number> {
    return (await this.readBytes(path)).length;
  }
}

function tidy(folder: string): string {
  return folder.replace(/\/$/, "");
}
