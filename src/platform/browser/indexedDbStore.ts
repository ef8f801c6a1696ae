import { deleteDB, type IDBPDatabase, openDB } from "idb";
import { systemClock, within } from "../clock";
import type { KeyValueStore } from "../store";

const TEXTS = "texts";

interface Opening {
  /** Settles when the app is open in no other window. The texts are read only then. */
  turn?: Promise<void>;
  /**
   * In milliseconds, only for texts that are also kept elsewhere. When the database takes longer to open, as on a full
   * device, the store begins empty, and its first write deletes the old texts.
   */
  limit?: number;
}

/** A key-value store in IndexedDB. `localStorage` would be simpler, but a power cut can erase what it has confirmed. */
export async function openIndexedDbStore(
  name: string,
  { turn, limit }: Opening = {},
): Promise<KeyValueStore> {
  const connect = async () => openDB(name, 1, { upgrade: (fresh) => void fresh.createObjectStore(TEXTS) });
  /** Opens the database for writing, once the journal is new. Reading doesn't wait for that. */
  const open = async (connection = connect()) => {
    // The connection may fail before anybody waits for it. That must not count as an unhandled error.
    connection.catch(() => {});
    await beginNewJournal(`${name}-journal`);
    return connection;
  };
  const change = (db: IDBPDatabase) => db.transaction(TEXTS, "readwrite", { durability: "strict" });

  const connection = connect();
  let database = open(connection);
  // A failure needs no report here: the next write opens the database anew.
  database.catch(() => {});
  await turn;
  const read = async () => {
    const { store } = (await connection).transaction(TEXTS);
    const [keys, values] = await Promise.all([store.getAllKeys(), store.getAll()]);
    return new Map(keys.map((key, place) => [String(key), values[place] as string]));
  };
  const known = await (limit ? within(systemClock, limit, read()) : read());
  const texts = known ?? new Map<string, string>();
  // The first write then opens the database anew and replaces all its texts.
  if (!known) database = Promise.reject(new Error("not opened in time"));
  database.catch(() => {});

  async function write(key: string, text: string | undefined): Promise<void> {
    const used = database;
    try {
      const { store, done } = change(await used);
      await Promise.all([text === undefined ? store.delete(key) : store.put(text, key), done]);
    } catch {
      // A full disk or cleared site data closes the connection for good and may have deleted any text, so all are
      // written again.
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
 * Makes Chromium begin a new journal, which it does when a database is deleted. Otherwise it appends to the old one. If
 * a power cut or a full disk has left half an entry at the end of that, everything after it is unreadable, and the
 * second start from then deletes all databases.
 */
async function beginNewJournal(name: string): Promise<void> {
  const scratch = await openDB(name);
  scratch.close();
  await deleteDB(name);
}
