/** Loads the parts of the app's code that are fetched only when they are needed. */
export interface AppCode {
  /**
   * Returns what `load` imports; `name` identifies it. Fails without a connection, and can then be tried again. Fails
   * for good with an `OutdatedPage`.
   */
  fetch<T>(name: string, load: () => Promise<T>): Promise<T>;
}

/** The server now has another build, whose files have other names. */
export class OutdatedPage extends Error {
  constructor() {
    super("O aplicativo foi atualizado no servidor. Recarregue a página.");
  }
}

/** For an app whose whole code is on the device. */
export const localCode: AppCode = { fetch: (_name, load) => load() };
