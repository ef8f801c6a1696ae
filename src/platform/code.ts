/** The app's own code, as far as it is fetched only when it is needed. */
export interface AppCode {
  /** What `load` imports; the name stands for it. Fails without a connection, and can then be tried again. */
  fetch<T>(name: string, load: () => Promise<T>): Promise<T>;
}

/** Everything is on the machine already. */
export const localCode: AppCode = { fetch: (_name, load) => load() };
