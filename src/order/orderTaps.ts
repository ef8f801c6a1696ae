import type { App } from "../app";
import { oneAtATime } from "../shell/oneAtATime";

/** Makes a function that runs one operation with orders at a time, and shows why it failed. */
export function orderTaps({ alertService }: App): (work: () => Promise<void>) => Promise<void> {
  const alone = oneAtATime();
  return (work) =>
    alone(async () => {
      try {
        await work();
      } catch (failure) {
        alertService.restError(failure, "Não foi possível concluir a operação com o pedido.");
      }
    });
}
