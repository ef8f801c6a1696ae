import type { FileStore } from "../../platform/files";

/** In bytes. The archive is made in memory, so a larger file stays as it is. */
const LARGEST = 10 * 1024 * 1024;

/** Replaces a log file by its archive. Returns false when the file is too large for that. */
export async function zipLog(
  files: FileStore,
  log: { folder: string; name: string; archive: string },
  note: (text: string) => void,
): Promise<boolean> {
  const path = log.folder + log.name;
  note(`Verificando tamanho do arquivo ${path}`);
  const size = await files.size(path);
  if (size > LARGEST) {
    note(`Tamanho do arquivo ${size} excede ${LARGEST}. Arquivo não será compactado.`);
    return false;
  }
  note(`Arquivo de tamanho ${size} será compactado.`);
  // A half-written archive must not have an archive's name.
  const draft = `${path}.draft`;
  await files.write(draft, await zipped(log.name, await files.readText(path)));
  await files.move(draft, log.folder + log.archive);
  await files.remove(path);
  note(`Finalizada compressao do arquivo ${log.name}`);
  return true;
}

/** The name of a log's archive, numbered when the name is taken. */
export function archiveName(name: string, taken: string[]): string {
  let archive = `${name}.zip`;
  for (let number = 1; taken.includes(archive); number++) archive = `${name}.${number}.zip`;
  return archive;
}

/** Compresses on a thread of its own, so that the app stays quick. */
async function zipped(name: string, text: string): Promise<Uint8Array> {
  const { zip } = await import("fflate");
  return new Promise((resolve, reject) => {
    zip({ [name]: new TextEncoder().encode(text) }, (error, archive) =>
      error ? reject(error) : resolve(archive),
    );
  });
}
