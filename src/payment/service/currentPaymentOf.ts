import type { App } from "../../app";
import type { CurrentPayment } from "../CurrentPayment";

/** Makes a payment from the current state of the sale. */
export function currentPaymentOf(
  { cartService, configService, platform, userService }: App,
  paymentMethod: string,
  paymentValue: number,
  privateLabel: boolean,
): CurrentPayment {
  const { companyNumber, storeNumber } = configService.config;
  const isService = cartService.getCurrentOperation() === "SERVICE";
  return {
    paymentMethod,
    paymentValue,
    totalValue: cartService.cart.totalValue,
    privateLabel,
    companyNumber,
    storeNumber,
    userCode: userService.operatorCode(),
    paymentOperationType: isService ? cartService.getCurrentServiceOperationType() : "SALE",
    saleDate: platform.clock.now(),
    authorizerCode: null,
    fiscalItems: cartService.cart.fiscalItems.map((line) => ({
      productCode: line.productCode,
      marketingCode: line.marketingCode,
      quantitySold: line.quantitySold,
      unitValue: line.unitValue,
      discounts: line.discounts,
      nonFiscalItems:
        line.nonFiscalItems?.map(({ value, nonFiscalOperationType }) => ({
          value,
          nonFiscalOperationType,
        })) ?? null,
    })),
    paymentProtectionInsurance: false,
  };
}
