import { MathUtils } from "../../foundation/MathUtils";
import type { CartCtrl } from "../CartCtrl";
import { CustomerNotIdentifiedError } from "../domainErrors";
import { isListed } from "../service/marketingCodes";

/** Whether the products in the cart demand a name on the fiscal document. */
export type SaleIdentificationType = "NO_CONFIGURATION" | "NOT_MANDATORY" | "MANDATORY";

/** The total of this store's fiscal document, before discounts. Products from other stores are not on it. */
export function totalFiscalValue(this: CartCtrl): number {
  return this.items
    .filter((line) => this.app.cartService.isSoldInStore(line))
    .reduce((sum, line) => MathUtils.add(sum, line.totalValue), 0);
}

/** Whether the sale is so expensive that the state's law demands to name the customer. */
export function isOverLimit(this: CartCtrl): boolean {
  return this.totalFiscalValue() >= this.app.fields.minimumValueFiscalIdentification;
}

export function saleIdentificationType(this: CartCtrl): SaleIdentificationType {
  const { no_fiscal_identification_marketing_codes: codes } = this.business;
  if (!codes.length) return "NO_CONFIGURATION";
  return this.items.every((line) => isListed(line.marketingCode, codes)) ? "NOT_MANDATORY" : "MANDATORY";
}

/** Throws when the sale costs more than the store's state allows. */
export async function validateMaximumSaleValue(this: CartCtrl): Promise<void> {
  const { maximumSaleValue } = this.app.fields;
  if (this.cart.totalValue > maximumSaleValue)
    throw new Error(
      `Compra atual excede o limite fiscal de R$ ${inReais(maximumSaleValue)} e não pode ser efetuada!`,
    );
}

/** Throws a `CustomerNotIdentifiedError` when the sale needs a customer and has none. */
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

/** The last check before the payment: tells the operator when the law demands a customer's document that is missing. */
export function validateFiscalObligations(this: CartCtrl): boolean {
  if (!this.isOverLimit() || this.cart.fiscalCustomer?.document) return true;
  void this.app.alertService.warn(
    `Compras a partir de R$ ${minimum(this)} devem possuir identificação fiscal!`,
  );
  return false;
}

/** The value from which the customer must be named, as text for messages. */
export function minimum({ app }: CartCtrl): string {
  return inReais(app.fields.minimumValueFiscalIdentification);
}

function inReais(amount: number): string {
  return amount.toFixed(2);
}
