import type { App } from "../app";
import type { HttpResponse } from "../foundation/HttpService";
import type { Params } from "./Screens";

/** The rules by which flows move from screen to screen. */
export class UtilService {
  previousStateData: { name?: string; params?: Params } = {};

  constructor(protected readonly app: App) {}

  /** Opens the screen with no way back; the screen already shown stays as it is, whatever the parameters. */
  async navigateWithoutHistory(state: string, params?: Params): Promise<void> {
    const current = this.app.screens.current;
    if (current?.state.name === state) return;
    this.previousStateData = { name: current?.state.name ?? "", params: current?.params ?? {} };
    await this.app.screens.go(state, params);
  }

  /** Opens the screen and keeps the one left to return to. */
  async navigate(state: string, params?: Params): Promise<void> {
    await this.app.screens.go(state, params, { keepBack: true });
  }

  async navigateToMainScreen(_params?: Params): Promise<void> {}
  async navigateToMainSearchScreen(_params?: Params): Promise<void> {}
  async navigateAfterReceivedPayment(): Promise<void> {}

  wrapCancelableResponseErrorHandler(
    handler: (failure: HttpResponse) => void,
  ): (failure: HttpResponse) => void {
    return (failure) => {
      if (failure.config && !failure.config.responseCanceled) handler(failure);
    };
  }
}
