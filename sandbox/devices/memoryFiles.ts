import { concatBytes } from "@noble/hashes/utils.js";
import { FileNotFoundError, type FileStore } from "../../src/platform/files";
import type { FileWatch } from "../../src/platform/fileWatch";
import { Life } from "./life";

/** A device's files for one process. They outlive it: `afterRestart` gives them to the next one. */
export class MemoryFiles implements FileStore, FileWatch {
  private readonly watchers: { folder: string; onDelete: (name: string) => void }[] = [];

  constructor(
    private readonly life = new Life(),
    readonly files = new Map<string, Uint8Array>(),
    readonly folders = new Set(["/storage/emulated/0"]),
  ) {}

  afterRestart(life: Life): MemoryFiles {
    return new MemoryFiles(life, this.files, this.folders);
  }

  async exists(path: string): Promise<boolean> {
    return this.life.ask(async () => this.files.has(path) || this.folders.has(tidy(path)));
  }
  async makeFolder(path: string): Promise<void> {
    await this.life.change(() => this.addFolder(path));
  }
  async readText(path: string): Promise<string> {
    return new TextDecoder().decode(await this.readBytes(path));
  }
  async readBytes(path: string): Promise<Uint8Array> {
    return this.life.ask(async () => this.contentOf(path));
  }
  async write(path: string, content: string | Uint8Array): Promise<void> {
    const bytes = bytesOf(content);
    this.addFolder(parentOf(path));
    await this.life.change(
      () => this.files.set(path, bytes),
      () => this.files.set(path, bytes.slice(0, bytes.length / 2)),
    );
  }
  async append(path: string, content: string | Uint8Array): Promise<void> {
    const old = (await this.exists(path)) ? await this.readBytes(path) : new Uint8Array();
    await this.write(path, concatBytes(old, bytesOf(content)));
  }
  async move(from: string, to: string): Promise<void> {
    const content = await this.readBytes(from);
    if (this.files.has(to)) await this.remove(to);
    await this.life.change(() => {
      this.files.delete(from);
      this.files.set(to, content);
    });
  }
  async remove(path: string): Promise<void> {
    this.contentOf(path);
    await this.life.change(() => {
      this.files.delete(path);
      for (const { folder, onDelete } of this.watchers)
        if (parentOf(path) === folder) onDelete(path.slice(folder.length + 1));
    });
  }
  async list(folder: string): Promise<string[]> {
    return [...this.folders, ...this.files.keys()]
      .filter((path) => parentOf(path) === tidy(folder))
      .map((path) => path.slice(tidy(folder).length + 1));
  }
  async size(path: string): Promise<number> {
    return (await this.readBytes(path)).length;
  }

  watch(folder: string, onDelete: (name: string) => void): void {
    this.watchers.push({ folder: tidy(folder), onDelete });
  }

  private addFolder(path: string): void {
    for (let folder = tidy(path); folder; folder = parentOf(folder)) this.folders.add(folder);
  }

  private contentOf(path: string): Uint8Array {
    const content = this.files.get(path);
    if (!content) throw new FileNotFoundError(path);
    return content;
  }
}

export function bytesOf(content: string | Uint8Array): Uint8Array {
  return typeof content === "string" ? new TextEncoder().encode(content) : content;
}

export function tidy(folder: string): string {
  return folder.replace(/\/$/, "");
}

export function parentOf(path: string): string {
  return path.slice(0, path.lastIndexOf("/"));
}
