import { type IDBPDatabase, openDB } from "idb";
import type { LogStore } from "../logStore";

const LINES = "lines";
const BY_NAME = "name";

/**
 * Stores each line in its own row, so that adding one takes the same time however long the log is. The database is
 * opened at its first use, and anew after a failure.
 */
export function indexedDbLogs(name: string): LogStore {
  let database: Promise<IDBPDatabase> | undefined;
  const open = () =>
    openDB(name, 1, {
      upgrade(fresh) {
        fresh.createObjectStore(LINES, { autoIncrement: true }).createIndex(BY_NAME, "name");
      },
    });

  async function using<T>(work: (db: IDBPDatabase) => Promise<T>): Promise<T> {
    database ??= open();
    try {
      return await work(await database);
    } catch (failure) {
      database = undefined;
      throw failure;
    }
  }

  return {
    append: (log, text) => using(async (db) => void (await db.add(LINES, { name: log, text }))),
    read: (log) =>
      using(async (db) => {
        const rows: { text: string }[] = await db.getAllFromIndex(LINES, BY_NAME, log);
        return rows.map((row) => row.text).join("");
      }),
    names: () =>
      using(async (db) => {
        const names: string[] = [];
        const { store } = db.transaction(LINES);
        for await (const row of store.index(BY_NAME).iterate(null, "nextunique")) names.push(String(row.key));
        return names;
      }),
    remove: (log) =>
      using(async (db) => {
        const { store, done } = db.transaction(LINES, "readwrite");
        for await (const row of store.index(BY_NAME).iterate(log)) void row.delete();
        await done;
      }),
  };
}
