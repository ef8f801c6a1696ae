import { openDB } from "idb";
import type { LogStore } from "../logStore";

const LINES = "lines";
const BY_NAME = "name";

/** Every append is a row of its own, whatever the text has grown to. */
export async function openIndexedDbLogs(name: string): Promise<LogStore> {
  const db = await openDB(name, 1, {
    upgrade(fresh) {
      fresh.createObjectStore(LINES, { autoIncrement: true }).createIndex(BY_NAME, "name");
    },
  });
  return {
    append: async (log, text) => void (await db.add(LINES, { name: log, text })),
    async read(log) {
      const rows: { text: string }[] = await db.getAllFromIndex(LINES, BY_NAME, log);
      return rows.map((row) => row.text).join("");
    },
    async names() {
      const names: string[] = [];
      const { store } = db.transaction(LINES);
      for await (const row of store.index(BY_NAME).iterate(null, "nextunique")) names.push(String(row.key));
      return names;
    },
    async remove(log) {
      const { store, done } = db.transaction(LINES, "readwrite");
      for await (const row of store.index(BY_NAME).iterate(log)) void row.delete();
      await done;
    },
  };
}
