import { deleteDB, type IDBPDatabase, openDB } from "idb";
import { systemClock, within } from "../clock";
import type { KeyValueStore } from "../store";

const TEXTS = "texts";

interface Opening {
  /** Of this window: the texts are read then. */
  turn?: Promise<void>;
  /**
   * For texts that are also kept elsewhere: a database that needs more milliseconds to open, as on a full device, begins
   * empty, and forgets what it had with the first write.
   */
  limit?: number;
}

/** The key-value store of a browser. `localStorage` would do, but forgets at a power cut what it has confirmed. */
export async function openIndexedDbStore(
  name: string,
  { turn, limit }: Opening = {},
): Promise<KeyValueStore> {
  const connect = async () => openDB(name, 1, { upgrade: (fresh) => void fresh.createObjectStore(TEXTS) });
  /** Only writing waits for the journal. */
  const open = async (connection = connect()) => {
    // It may fail while nobody waits for it yet.
    connection.catch(() => {});
    await beginNewJournal(`${name}-journal`);
    return connection;
  };
  const change = (db: IDBPDatabase) => db.transaction(TEXTS, "readwrite", { durability: "strict" });

  const connection = connect();
  let database = open(connection);
  // Whoever writes hears it.
  database.catch(() => {});
  await turn;
  const read = async () => {
    const { store } = (await connection).transaction(TEXTS);
    const [keys, values] = await Promise.all([store.getAllKeys(), store.getAll()]);
    return new Map(keys.map((key, place) => [String(key), values[place] as string]));
  };
  const known = await (limit ? within(systemClock, limit, read()) : read());
  const texts = known ?? new Map<string, string>();
  // The first write opens it anew, and replaces all that is there.
  if (!known) database = Promise.reject(new Error("not opened in time"));
  database.catch(() => {});

  async function write(key: string, text: string | undefined): Promise<void> {
    const used = database;
    try {
      const { store, done } = change(await used);
      await Promise.all([text === undefined ? store.delete(key) : store.put(text, key), done]);
    } catch {
      // A full disk or cleared site data closes the connection for good, and may have taken anything with it.
      if (database === used) database = open();
      used.then((db) => db.close()).catch(() => {});
      await writeAll(await database);
    }
  }

  async function writeAll(db: IDBPDatabase): Promise<void> {
    const { store, done } = change(db);
    const cleared = store.clear();
    await Promise.all([cleared, ...[...texts].map(([key, text]) => store.put(text, key)), done]);
  }

  return {
    get: (key) => texts.get(key),
    keys: () => [...texts.keys()],
    set(key, value) {
      texts.set(key, value);
      return write(key, value);
    },
    remove(key) {
      texts.delete(key);
      return write(key, undefined);
    },
  };
}

/**
 * Chromium writes on in the journal that it finds. Where a power cut or a full disk has left half an entry at its end,
 * all that follows is unreadable, and at the start after the next the browser throws every database away. It begins a
 * new journal when a database is deleted.
 */
async function beginNewJournal(name: string): Promise<void> {
  const scratch = await openDB(name);
  scratch.close();
  await deleteDB(name);
}
