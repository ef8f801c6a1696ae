import { type Directory, Encoding, Filesystem } from "@capacitor/filesystem";
import { fromBase64, toBase64 } from "../base64";
import { FileNotFoundError, type FileStore } from "../files";

/** The file store in one of the device's folders. `root` is the path of that folder. */
export function deviceFiles(directory: Directory, root: string): FileStore {
  const at = (path: string) => ({ directory, path: inside(path) });
  const inside = (path: string) => path.slice(root.length);

  /** Throws a `FileNotFoundError` for a missing file. The plugin's own error tells that only by its text. */
  async function known<T>(path: string, work: Promise<T>): Promise<T> {
    try {
      return await work;
    } catch (error) {
      if (/does not exist/i.test(String(error))) throw new FileNotFoundError(path);
      throw error;
    }
  }
  const form = (content: string | Uint8Array) => ({
    recursive: true,
    ...(typeof content === "string"
      ? { data: content, encoding: Encoding.UTF8 }
      : { data: toBase64(content) }),
  });
  const stat = (path: string) => known(path, Filesystem.stat(at(path)));

  const files: FileStore = {
    async exists(path) {
      try {
        await stat(path);
        return true;
      } catch (error) {
        if (error instanceof FileNotFoundError) return false;
        throw error;
      }
    },
    async makeFolder(path) {
      if (!(await files.exists(path))) await Filesystem.mkdir({ ...at(path), recursive: true });
    },
    async readText(path) {
      const { data } = await known(path, Filesystem.readFile({ ...at(path), encoding: Encoding.UTF8 }));
      return String(data);
    },
    async readBytes(path) {
      const { data } = await known(path, Filesystem.readFile(at(path)));
      return fromBase64(String(data));
    },
    write: async (path, content) => void (await Filesystem.writeFile({ ...at(path), ...form(content) })),
    append: (path, content) => Filesystem.appendFile({ ...at(path), ...form(content) }),
    move: (from, to) => known(from, Filesystem.rename({ directory, from: inside(from), to: inside(to) })),
    remove: (path) => known(path, Filesystem.deleteFile(at(path))),
    async list(folder) {
      const { files: entries } = await known(folder, Filesystem.readdir(at(folder)));
      return entries.map((entry) => entry.name);
    },
    size: async (path) => (await stat(path)).size,
  };
  return files;
}
