import type { App } from "../app";
import type { SaleCart } from "../cart/SaleCart";
import type { PrintableAnswer } from "../fiscal/receipts";
import type { Digits } from "../foundation/BaseConfig";

/** A document that is printed with a sale, for a part of its order. */
export interface FinancialDocument {
  /** The number of the sale's line that the document belongs to. */
  sequenceId?: Digits;
  insuranceData?: unknown;
  itemPrintData?: PrintableAnswer[];
}

/** Fetches documents for orders, from the other systems that are responsible for them. */
export class FinancialService {
  constructor(private readonly app: App) {}

  /** Fetches the documents of lines that another system sells. */
  searchFinancialServiceItems(
    sale: SaleCart,
    orderInfo: object | undefined,
    appInfo: object,
  ): Promise<{ data?: FinancialDocument[] | null }> {
    const body = { sale, orderInfo, appInfo };
    return this.app.httpService.post("/v1/orders/financial/serviceitem/process", body, { needs: [] });
  }

  /** Fetches the documents of payments that need no provider. */
  processFinancialGenericOrderPayments(cart: SaleCart): Promise<{ data: FinancialDocument[] }> {
    const { fields, httpService } = this.app;
    const body = {
      // The change in cash is no concern of the other system.
      sale: { ...cart, cashChange: 0 },
      orderInfo: orderInfo(cart),
      appInfo: fields.appInfo,
    };
    return httpService.post("/v1/orders/financial/payment/generic", body, { needs: ["data"] });
  }
}

/** The data of the sale's order, in the form that the back office needs. */
export function orderInfo(cart: SaleCart) {
  const { orderNumber, externalOrderCode, originSystem, orderDate, deliveryOption } = cart;
  return {
    orderNumber,
    externalOrderCode,
    originSystem,
    orderDate,
    deliveryOption,
    footerTextLines: cart.cupomFooterNote?.textLines ?? null,
    sellerName: cart.operatorCode,
  };
}
