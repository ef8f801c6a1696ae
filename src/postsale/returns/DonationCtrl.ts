import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";
import type { DonationItem } from "../DonationService";
import type { SaleOperationParams } from "./TransactionSearchCtrl";

const UNKNOWN = "ICCID para o produto inexistente, insira outro ICCID";
const NOT_FOR_DONATION = "Não é permitida a doação para este produto";

/** Gives units away. The operator types the ICCID of each. */
export class DonationCtrl {
  readonly units = [{ value: "" }];

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    private readonly params: SaleOperationParams,
  ) {}

  add(): void {
    this.units.push({ value: "" });
  }
  remove(unit: { value: string }): void {
    this.units.splice(this.units.indexOf(unit), 1);
  }

  async goOn(): Promise<void> {
    const { alertService, busy, utilService } = this.app;
    const { authorizer, op } = this.params;
    let fiscalItems: DonationItem[];
    try {
      const typed = this.units.map(({ value }) => value);
      if (!typed.every(Boolean)) throw new Error("Todos os campos devem ser preenchidos.");
      const repeated = typed.find((iccid, place) => typed.indexOf(iccid) < place);
      if (repeated) throw new Error(`O ICCID ${repeated} foi informado mais de uma vez.`);
      const search = Promise.all(typed.map((iccid) => this.find(iccid)));
      fiscalItems = await this.visit.here(busy.during("Aguarde...", search));
    } catch (failure) {
      await alertService.restError(failure, "Não foi possível consultar o produto.");
      return;
    }
    const data = { fiscalItems };
    await utilService.navigateForward("calderine.transactionjustification", { op, authorizer, data });
  }

  /** Finds the unit with this ICCID. Fails with the reason why it can't be given away. */
  private async find(iccid: string): Promise<DonationItem> {
    const { productService } = this.app;
    const stock = await productService.lookupByUUID(iccid).catch((failure) => {
      throw failure?.status === 404 ? new Error(UNKNOWN) : failure;
    });
    const [unit] = stock?.productInventories ?? [];
    if (!unit) throw new Error(UNKNOWN);
    if (!((unit.availableQuantity ?? 0) > 0)) throw new Error(NOT_FOR_DONATION);
    const product = await productService.fetch(unit.productCode);
    if (!product) throw new Error(UNKNOWN);
    const { productDescription, unitValue, uuidInfo } = product;
    if (uuidInfo?.type !== "ICCID") throw new Error(NOT_FOR_DONATION);
    return {
      description: productDescription,
      compactDescription: productDescription,
      code: product.productCode,
      automationCode: product.automationCode,
      marketingCode: product.marketingCode,
      unitValue,
      totalValue: unitValue,
      quantity: 1,
      uuid: { type: uuidInfo.type, value: iccid },
    };
  }
}
