import { openDB } from "idb";
import type { KeyValueStore } from "../store";

const TEXTS = "texts";

/**
 * The key-value store of a browser. `localStorage` would do, but forgets at a power cut what it has confirmed.
 */
export async function openIndexedDbStore(name: string): Promise<KeyValueStore> {
  const db = await openDB(name, 1, { upgrade: (fresh) => void fresh.createObjectStore(TEXTS) });
  const reading = db.transaction(TEXTS);
  const [keys, values] = await Promise.all([reading.store.getAllKeys(), reading.store.getAll()]);
  const texts = new Map(keys.map((key, place) => [String(key), values[place] as string]));

  const change = () => db.transaction(TEXTS, "readwrite", { durability: "strict" });
  return {
    get: (key) => texts.get(key),
    keys: () => [...texts.keys()],
    async set(key, value) {
      texts.set(key, value);
      const { store, done } = change();
      await Promise.all([store.put(value, key), done]);
    },
    async remove(key) {
      texts.delete(key);
      const { store, done } = change();
      await Promise.all([store.delete(key), done]);
    },
  };
}
