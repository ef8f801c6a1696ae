import type { App } from "../../app";
import type { PopupHandle } from "../../shell/Popups";
import type { ReturnReason } from "../Transaction";
import type { ExchangeItem } from "./exchange";

/** Asks why a product comes back. */
export class ReasonChoice {
  marked: ReturnReason | undefined;

  constructor(
    readonly app: App,
    readonly item: ExchangeItem["item"],
    readonly reasons: ReturnReason[],
  ) {}

  reasonSelected(reason: ReturnReason): void {
    this.marked = reason;
  }

  /** Returns the chosen reason; nothing when the operator marks none. */
  ask(): PopupHandle<ReturnReason> {
    return this.app.popups.show({
      title: "Motivo da troca",
      view: "views/returns/exchange/reasonchoice",
      ctrl: this,
      buttons: [
        { text: "CANCELAR", cancel: true },
        { text: "OK", main: true, onTap: () => ({ answer: this.marked }) },
      ],
    });
  }
}
