import type { App } from "../app";
import { dateIn } from "../foundation/days";
import { localTime } from "../foundation/json";
import type { PopupHandle } from "../shell/Popups";
import type { Visit } from "../shell/Visit";

/** Asks for the day of a sale when only its month is known. */
export class SaleDay {
  readonly first: string;
  readonly last: string;
  /** The day as a date field holds it; empty while the operator is typing. */
  day: string;

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    { firstDay, lastDay }: { firstDay: Date; lastDay: Date },
  ) {
    this.first = this.day = localTime(firstDay).slice(0, 10);
    this.last = localTime(lastDay).slice(0, 10);
  }

  /** Returns midnight of the chosen day; nothing when the operator cancels. */
  ask(): PopupHandle<Date> {
    const isDisabled = () => this.day < this.first || this.day > this.last;
    const popup = this.app.popups.show<Date>({
      title: "Por favor selecione a data da venda",
      view: "views/saleday",
      ctrl: this,
      buttons: [
        { text: "Cancelar", cancel: true },
        { text: "Continuar", main: true, isDisabled, onTap: () => ({ answer: dateIn(this.day) }) },
      ],
    });
    popup.then(this.visit.onEnd(() => popup.close()));
    return popup;
  }
}
