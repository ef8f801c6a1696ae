import type { App } from "../app";

/** Runs what the operator does with an order. Until it is over a second tap does nothing; a failure is told. */
export function oneAtATime({ alertService }: App): (work: () => Promise<void>) => Promise<void> {
  let isBusy = false;
  return async (work) => {
    if (isBusy) return;
    isBusy = true;
    try {
      await work();
    } catch (failure) {
      alertService.restError(failure, "Não foi possível concluir a operação com o pedido.");
    } finally {
      isBusy = false;
    }
  };
}
