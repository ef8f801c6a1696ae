import { MathUtils } from "../../foundation/MathUtils";
import type { CartCtrl } from "../CartCtrl";
import { CustomerNotIdentifiedError } from "../domainErrors";
import { isListed } from "../service/marketingCodes";

/** What the products in the cart ask for: whether somebody must be named on their fiscal document. */
export type SaleIdentificationType = "NO_CONFIGURATION" | "NOT_MANDATORY" | "MANDATORY";

/** What the fiscal document of this store will say, before discounts: other stores make their own. */
export function totalFiscalValue(this: CartCtrl): number {
  return this.items
    .filter((line) => this.app.cartService.isSoldInStore(line))
    .reduce((sum, line) => MathUtils.add(sum, line.totalValue), 0);
}

/** Whether the law of the store's state asks who the customer is. */
export function isOverLimit(this: CartCtrl): boolean {
  return this.totalFiscalValue() >= this.app.fields.minimumValueFiscalIdentification;
}

export function saleIdentificationType(this: CartCtrl): SaleIdentificationType {
  const { no_fiscal_identification_marketing_codes: codes } = this.business;
  if (!codes.length) return "NO_CONFIGURATION";
  return this.items.every((line) => isListed(line.marketingCode, codes)) ? "NOT_MANDATORY" : "MANDATORY";
}

/** Fails when the store's state does not allow a sale of this value. */
export async function validateMaximumSaleValue(this: CartCtrl): Promise<void> {
  const { maximumSaleValue } = this.app.fields;
  if (this.cart.totalValue > maximumSaleValue)
    throw new Error(
      `Compra atual excede o limite fiscal de R$ ${inReais(maximumSaleValue)} e não pode ser efetuada!`,
    );
}

/** Fails with a `CustomerNotIdentifiedError` when the sale needs a customer and has none. */
export async function validateMandatoryIdentification(this: CartCtrl): Promise<void> {
  const { customer_identification_required, enable_type_nfce, use_customer_as_fiscal_customer } =
    this.business;
  if (customer_identification_required !== true || use_customer_as_fiscal_customer !== true) return;
  if (this.isIdentified) return;

  const isOverLimit = this.isOverLimit();
  const type = this.saleIdentificationType();
  const asksForCustomer = type === "MANDATORY" || (type === "NOT_MANDATORY" && isOverLimit);
  if (!asksForCustomer && enable_type_nfce !== false) return;
  throw new CustomerNotIdentifiedError(
    isOverLimit
      ? `Compras a partir deR$ ${minimum(this)} devem possuir o cliente identificado`
      : "Por favor identificar o cliente!",
  );
}

/** The last look before the payment: the operator is told when the law asks for a document that is not there. */
export function validateFiscalObligations(this: CartCtrl): boolean {
  if (!this.isOverLimit() || this.cart.fiscalCustomer?.document) return true;
  void this.app.alertService.warn(
    `Compras a partir de R$ ${minimum(this)} devem possuir identificação fiscal!`,
  );
  return false;
}

/** The value from which on customers are named, as messages write it. */
export function minimum({ app }: CartCtrl): string {
  return inReais(app.fields.minimumValueFiscalIdentification);
}

function inReais(amount: number): string {
  return amount.toFixed(2);
}
