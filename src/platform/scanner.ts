/** The barcode scanner that is built into a handheld. It calls only the functions of the last `register`. */
export interface Scanner {
  register(onRead: (code: string) => void, onError: (reason: unknown) => void): void;
  unregister(): Promise<void>;
}

/**
 * The reader of the model "CT60". It reads only between `claim` and `release`, and calls only the functions of the last
 * `listen`: the app calls it again after each code.
 */
export interface Ct60Reader {
  listen(onRead: (code: string) => void, onError: (reason: unknown) => void): void;
  claim(): void;
  release(): void;
}
