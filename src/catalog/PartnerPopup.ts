import type { App } from "../app";
import { PartnerProductCode } from "./PartnerProductCode";

/** The popup in which the operator types the numbers on the two labels of a partner product. */
export class PartnerPopup {
  /** The digits after the "$" on each label. */
  dig1 = "";
  dig2 = "";

  constructor(
    private readonly app: App,
    public barCode: string,
  ) {}

  /**
   * Asks for the labels. Returns "incomplete" when the operator has only one or none. Returns undefined when he cancels
   * or types a wrong number; he is told.
   */
  async ask(): Promise<"pair" | "incomplete" | undefined> {
    const validated = await this.app.popups.show<boolean>({
      title: "Produto Parceirado",
      view: "views/validatepartner",
      ctrl: this,
      buttons: [
        { text: "Cancelar", cancel: true },
        { text: "Validar", main: true, answer: true },
      ],
    });
    if (!validated) return undefined;
    if (!this.barCode) return this.refuse("Código inválido");

    const [first, second] = [this.dig1, this.dig2]
      .filter(Boolean)
      .map((digits) => new PartnerProductCode(this.barCode + PartnerProductCode.SEPARATOR + digits));
    if (first && !first.isValid()) return this.refuse("Item parceiro inválido");
    if (!second) return "incomplete";
    return second.barCode === first?.getReversePartnerCode() ? "pair" : this.refuse("Item parceiro inválido");
  }

  private async refuse(reason: string): Promise<undefined> {
    await this.app.alertService.warn(reason);
  }
}
