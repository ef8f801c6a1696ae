import type { App } from "../../app";
import { isRestricted, strangerRefusals } from "../../catalog/SaleInfo";
import { MathUtils } from "../../foundation/MathUtils";
import type { Visit } from "../../shell/Visit";
import type { CartItem } from "../CartItem";
import type { CartService } from "../CartService";
import { SaleRestrictionError } from "../domainErrors";
import { orderedLines, surplusItems } from "./orderedLines";

/** Asks how many exchange or gift receipts the sale gets, at most one for each unit that is sold in the store. */
export async function addExchangeCoupon(this: CartService, enabled: boolean, visit: Visit): Promise<number> {
  const sum = this.cart.fiscalItems
    .filter((line) => this.isSoldInStore(line))
    .reduce((total, line) => MathUtils.add(total, line.displayQuantity, 3), 0);
  const units = Math.ceil(sum);
  if (!enabled || units === 0) return 0;

  const quantity = await askForReceipts(this.app, units, visit);
  if (this.params) this.params.exchangeReceiptQuantity = quantity;
  return quantity;
}

async function askForReceipts(app: App, units: number, visit: Visit): Promise<number> {
  const { alertService } = app;
  const subtitle = `Informe a quantidade de cupons. Mín 1 e Máx.: ${units}`;
  const typed = await visit.here(alertService.showNumericPopup("Cupons de Troca / Presente", subtitle));
  const quantity = Number(typed ?? 0);
  if (quantity >= 1 && quantity <= units) return quantity;
  const again = await alertService.confirm(
    `O número de cupons de troca deve ser no mínimo 1 e no máximo ${units}. Por favor informe novamente.`,
  );
  return again ? askForReceipts(app, units, visit) : 0;
}

/** Reminds the operator to check a partner product himself, in stores that read RFID tags. */
export async function validateIfCartHasPartnerProduct(this: CartService): Promise<void> {
  const { alertService, configService } = this.app;
  const hasPartner = this.cart.fiscalItems.some(({ productType }) => productType === "PARTNER");
  if (hasPartner && configService.config.business.enables_rfid_reading === true)
    await alertService.info("Existe item parceirado! Valide!");
}

/**
 * Throws a `SaleRestrictionError` for the first line that nobody may buy, or whose sale needs to know more about the
 * customer. Products are scanned into the cart without these questions, so this check has to find them.
 */
export async function validateIfCartHasDofOrSaleRestrictionProduct(this: CartService): Promise<void> {
  refuseBlocked(this);
  for (const line of this.cart.fiscalItems) {
    const restriction = restrictionOf(line, this);
    if (restriction) throw new SaleRestrictionError(restriction);
  }
}

/** Throws a `SaleRestrictionError` for products that nobody may buy. */
export function refuseBlocked({ cart }: CartService): void {
  const blocked = cart.fiscalItems.filter((line) => !line.orderNumber && isRestricted(line, "BLOCKED"));
  // A product that was promised in an order is handed over, even if it has to be scanned for that.
  const [recalled] = surplusItems(blocked, orderedLines(cart));
  if (recalled)
    throw new SaleRestrictionError(`${recalled.productDescription}: Produto bloqueado para venda.`);
}

function restrictionOf(line: CartItem, { cart }: CartService): string | undefined {
  const { customer } = cart;
  const insured = insuranceOf(line);
  if (insured && !customer) return `Produto com ${insured}. Identificação do cliente obrigatória.`;
  if (insured && !customer?.address) return `Produto com ${insured}. Favor informar o endereço do cliente.`;
  // Choosing a covenant makes a customer record that names nobody.
  return customer?.document || customer?.customerId ? undefined : strangerRefusal([line]);
}

/** The reason why these products can't be sold to an unknown customer. */
export function strangerRefusal(products: Pick<CartItem, "restrictions">[]): string | undefined {
  const types = ["DOF", "SALE_RESTRICTION"] as const;
  const type = types.find((each) => products.some((product) => isRestricted(product, each)));
  return type && strangerRefusals[type];
}

function insuranceOf({ nonFiscalItems }: CartItem): string | undefined {
  const types = nonFiscalItems?.map((item) => item.nonFiscalOperationType);
  if (types?.includes("EXTENDED_WARRANTY")) return "garantia estendida";
  return types?.includes("THEFT_FURTH_INSURANCE") ? "seguro contra roubo e furto" : undefined;
}
