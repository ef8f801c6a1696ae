/**
 * Texts kept by name across restarts. Reads come from memory and see every write at once;
 * a write's promise settles when the text is safe against a power cut.
 */
export interface KeyValueStore {
  get(key: string): string | undefined;
  set(key: string, value: string): Promise<void>;
  remove(key: string): Promise<void>;
  keys(): string[];
}
