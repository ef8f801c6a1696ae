import type { KeyValueStore } from "../../src/platform/store";
import { Life } from "./life";

/** A key-value store. Its memory may have changes that a restart doesn't find. */
export class MemoryStore implements KeyValueStore {
  private readonly texts: Map<string, string>;

  constructor(
    private readonly life = new Life(),
    private readonly safe = new Map<string, string>(),
  ) {
    this.texts = new Map(safe);
  }

  afterRestart(life: Life): MemoryStore {
    return new MemoryStore(life, this.safe);
  }

  get(key: string): string | undefined {
    return this.texts.get(key);
  }
  async set(key: string, value: string): Promise<void> {
    this.texts.set(key, value);
    await this.life.change(() => this.safe.set(key, value));
  }
  async remove(key: string): Promise<void> {
    this.texts.delete(key);
    await this.life.change(() => this.safe.delete(key));
  }
  keys(): string[] {
    return [...this.texts.keys()];
  }
}
