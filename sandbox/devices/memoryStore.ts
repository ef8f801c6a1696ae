import type { KeyValueStore } from "../../src/platform/store";

export class MemoryStore implements KeyValueStore {
  private readonly texts = new Map<string, string>();

  get(key: string): string | undefined {
    return this.texts.get(key);
  }
  async set(key: string, value: string): Promise<void> {
    this.texts.set(key, value);
  }
  async remove(key: string): Promise<void> {
    this.texts.delete(key);
  }
  keys(): string[] {
    return [...this.texts.keys()];
  }
}
