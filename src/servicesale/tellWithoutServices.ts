import type { App } from "../app";
import type { PopupHandle } from "../shell/Popups";

/** A warranty is for one unit: where lines have quantities none is offered, and the operator hears why. */
export function tellWithoutServices({ alertService }: App): PopupHandle<void> {
  return alertService.alert(
    "Aviso",
    "Para efetuar a compra de serviços adicionais será necessário desabilitar o multiplicador de itens.",
  );
}
