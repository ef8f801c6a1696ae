/**
 * Texts that grow line by line, on machines without a file store. They live apart from the `KeyValueStore`,
 * so that they never take its room, and an append costs the same however long the text is.
 */
export interface LogStore {
  append(name: string, text: string): Promise<void>;
  /** Empty when nothing was appended. */
  read(name: string): Promise<string>;
  names(): Promise<string[]>;
  remove(name: string): Promise<void>;
}
