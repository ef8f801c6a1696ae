import type { App } from "../app";
import type { SaleCart } from "../cart/SaleCart";
import type { PrintableAnswer } from "../fiscal/receipts";
import { APP_NAME } from "../foundation/AppFields";
import type { Digits } from "../foundation/BaseConfig";

/** What is printed with a sale for a part of its order. */
export interface FinancialDocument {
  /** Of the sale's line that it belongs to. */
  sequenceId?: Digits;
  insuranceData?: unknown;
  itemPrintData?: PrintableAnswer[];
}

/** The documents of orders that other systems answer for. */
export class FinancialService {
  constructor(private readonly app: App) {}

  /** Of the sale's lines that another system sells. */
  searchFinancialServiceItems(
    sale: SaleCart,
    orderInfo: object | undefined,
    appInfo: object,
  ): Promise<{ data?: FinancialDocument[] | null }> {
    const body = { sale, orderInfo, appInfo };
    return this.app.httpService.post("/v1/orders/financial/serviceitem/process", body, { needs: [] });
  }

  /** Of the payments that nobody authorised. */
  processFinancialGenericOrderPayments(cart: SaleCart): Promise<{ data: FinancialDocument[] }> {
    const { fields, httpService } = this.app;
    const body = {
      // The change is between customer and cashier.
      sale: { ...cart, cashChange: 0 },
      orderInfo: orderInfo(cart),
      appInfo: { name: APP_NAME, version: fields.appVersion },
    };
    return httpService.post("/v1/orders/financial/payment/generic", body, { needs: ["data"] });
  }
}

/** The order behind the sale, as the back office is told of it. */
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
