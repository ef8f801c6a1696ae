import type { FileStore } from "./files";
import { SafeFile } from "./SafeFile";
import type { KeyValueStore } from "./store";

/** A key-value store that keeps each text in its own file. `folder` ends with "/" and must hold nothing else. */
export async function openTextFiles(files: FileStore, folder: string): Promise<KeyValueStore> {
  const texts = new Map<string, string>();
  const opened = new Map<string, SafeFile>();
  const fileOf = (key: string): SafeFile => {
    const path = `${folder}${encodeURIComponent(key)}.txt`;
    // Every text is valid, so there is never any damage to report.
    const file = opened.get(key) ?? new SafeFile(files, path, () => {});
    opened.set(key, file);
    return file;
  };

  await files.makeFolder(folder);
  const names = (await files.list(folder)).filter((name) => /\.(txt|next)$/.test(name));
  const keys = new Set(names.map((name) => decodeURIComponent(name.replace(/\.\w+$/, ""))));
  const reading = [...keys].map(async (key) => {
    const text = await fileOf(key).read((content) => content);
    if (text !== undefined) texts.set(key, text);
  });
  await Promise.all(reading);

  return {
    get: (key) => texts.get(key),
    keys: () => [...texts.keys()],
    set(key, value) {
      texts.set(key, value);
      return fileOf(key).write(() => value);
    },
    remove(key) {
      texts.delete(key);
      return fileOf(key).remove();
    },
  };
}
