import type { App } from "../app";
import type { PopupHandle } from "../shell/Popups";

/** Tells the operator why no services are offered: each is for one unit, but here a line may have several. */
export function tellWithoutServices({ alertService }: App): PopupHandle<void> {
  return alertService.alert(
    "Aviso",
    "Para efetuar a compra de serviços adicionais será necessário desabilitar o multiplicador de itens.",
  );
}
