/** The app's own code, as far as it is fetched only when it is needed. */
export interface AppCode {
  /**
   * What `load` imports; the name stands for it. Fails without a connection, and can then be tried again; or for good, with
   * an `OutdatedPage`.
   */
  fetch<T>(name: string, load: () => Promise<T>): Promise<T>;
}

/** The server has another build by now, whose files have other names. */
export class OutdatedPage extends Error {
  constructor() {
    super("O aplicativo foi atualizado no servidor. Recarregue a página.");
  }
}

/** Everything is on the machine already. */
export const localCode: AppCode = { fetch: (_name, load) => load() };
