import type { App } from "../app";
import { PartnerProductCode } from "./PartnerProductCode";

/** In this popup the operator types what stands on the two labels of a partner product. */
export class PartnerPopup {
  /** What follows the "$" on each label. */
  dig1 = "";
  dig2 = "";

  constructor(
    private readonly app: App,
    public barCode: string,
  ) {}

  /**
   * Which labels the operator has: both, or at most one. Nothing when he gave up or typed something wrong, as he
   * then knows.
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
