import type { App } from "../app";

/** Makes a function that runs one operation at a time: while one runs, further taps are ignored. It shows failures. */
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
