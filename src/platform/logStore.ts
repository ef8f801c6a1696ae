/**
 * Logs on machines without a file store. They are separate from the `KeyValueStore`, so that they never use up its
 * room. Adding a line takes the same time however long the log is.
 */
export interface LogStore {
  append(name: string, text: string): Promise<void>;
  /** Empty when nothing was appended. */
  read(name: string): Promise<string>;
  names(): Promise<string[]>;
  remove(name: string): Promise<void>;
}
