import { concatBytes } from "@noble/hashes/utils.js";
import { openDB } from "idb";
import { FileNotFoundError, type FileStore } from "../../src/platform/files";
import { bytesOf, parentOf, tidy } from "./memoryFiles";

const PARTS = "parts";
const BY_PATH = "path";

/**
 * The files of a device that a browser plays. They are read from memory, and written to a database that outlasts the
 * page.
 */
export async function openIndexedDbFiles(name: string): Promise<FileStore> {
  const db = await openDB(name, 1, {
    upgrade(fresh) {
      fresh.createObjectStore(PARTS, { autoIncrement: true }).createIndex(BY_PATH, "path");
    },
  });
  /** The parts of each file, in the order in which they were written. A folder has an empty part. */
  const parts = new Map<string, Uint8Array[]>();
  for (const { path, part } of await db.getAll(PARTS)) parts.set(path, [...(parts.get(path) ?? []), part]);

  function contentOf(path: string): Uint8Array {
    const content = parts.get(path);
    if (!content) throw new FileNotFoundError(path);
    return concatBytes(...content);
  }

  /** Replaces the files `paths` by one file with this content, or by none, in one step. */
  async function replace(paths: string[], path: string, content?: Uint8Array): Promise<void> {
    for (const old of paths) parts.delete(old);
    if (content) parts.set(path, [content]);
    const { store, done } = db.transaction(PARTS, "readwrite", { durability: "strict" });
    for (const old of paths)
      for (const key of await store.index(BY_PATH).getAllKeys(old)) void store.delete(key);
    if (content) void store.add({ path, part: content });
    await done;
  }

  const files: FileStore = {
    exists: async (path) => parts.has(tidy(path)),
    async makeFolder(path) {
      const missing: string[] = [];
      for (let folder = tidy(path); folder && !parts.has(folder); folder = parentOf(folder))
        missing.push(folder);
      await Promise.all(missing.map((folder) => files.append(folder, "")));
    },
    readText: async (path) => new TextDecoder().decode(contentOf(path)),
    readBytes: async (path) => contentOf(path),
    write: (path, content) => replace([path], path, bytesOf(content)),
    async append(path, content) {
      const part = bytesOf(content);
      parts.set(path, [...(parts.get(path) ?? []), part]);
      await db.add(PARTS, { path, part });
    },
    move: async (from, to) => replace([from, to], to, contentOf(from)),
    async remove(path) {
      contentOf(path);
      await replace([path], path);
    },
    async list(folder) {
      const inside = [...parts.keys()].filter((path) => parentOf(path) === tidy(folder));
      return inside.map((path) => path.slice(tidy(folder).length + 1));
    },
    size: async (path) => contentOf(path).length,
  };
  return files;
}
