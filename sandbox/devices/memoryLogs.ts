import type { LogStore } from "../../src/platform/logStore";

export class MemoryLogs implements LogStore {
  private readonly texts = new Map<string, string>();

  async append(name: string, text: string): Promise<void> {
    this.texts.set(name, (this.texts.get(name) ?? "") + text);
  }
  async read(name: string): Promise<string> {
    return this.texts.get(name) ?? "";
  }
  async names(): Promise<string[]> {
    return [...this.texts.keys()];
  }
  async remove(name: string): Promise<void> {
    this.texts.delete(name);
  }
}
