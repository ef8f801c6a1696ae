/** The barcode scanner that is built into a handheld. Of the functions given to it only the last one is called. */
export interface Scanner {
  register(onRead: (code: string) => void, onError: (reason: unknown) => void): void;
  unregister(): Promise<void>;
}

/** The reader of the model "CT60": it reads while the app holds it. */
export interface Ct60Reader {
  listen(onRead: (code: string) => void, onError: (reason: unknown) => void): void;
  claim(): void;
  release(): void;
}
