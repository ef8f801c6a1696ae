import { expect, test } from "vitest";
import { openSale, product } from "../../sandbox/sale";
import type { SalePayment } from "../payment/SalePayment";
import { cartToOrderConverter } from "./cartToOrder";

/** Opens a sale with a product and these payments. */
function sold(...payments: object[]) {
  const { app, cart, sale } = openSale();
  sale.addItem(product({ itemUuid: { type: "ICCID", value: "8955" }, groupCode: 7, batchCode: "B1" }));
  cart.customer = { name: "Ana", document: "52998224725", cardNumber: "6060", avaliableCredit: 10 };
  cart.discounts.push({ source: "RULE", value: 1, factor: 10 });
  cart.fiscalItems[0].discounts.push({ source: "COUPON", value: 1, factor: 1, indentifierCode: "1010" });
  cart.nonFiscalItems.push({ nonFiscalOperationType: "FREIGHT", value: 5 });
  cart.salePayments.push(...(payments as SalePayment[]));
  return { app, cart };
}

test("an order has of the sale what concerns it, and the sale stays as it is", () => {
  const { cart } = sold();
  cart.currentOrder = { fiscalItems: [], storeNumber: "0015" };
  cart.additionalCharge = 2;
  const before = JSON.stringify(cart);
  const order = cartToOrderConverter(cart);
  expect(order).toMatchObject({
    nsu: 100,
    storeNumber: "0015",
    additionalCharge: 2,
    orderPayments: [],
    customer: { name: "Ana", document: "52998224725" },
    fiscalItems: [{ productCode: "1001", imei: "8955", batchCode: "B1" }],
    nonFiscalItems: [{ value: 5 }],
    discounts: [{ source: "RULE", value: 1 }],
  });
  const ofSale = ["salePayments", "paymentLinkSettings", "orderRetrieved", "serviceItems", "currentOrder"];
  for (const gone of [...ofSale, "totalDiscount", "promotions", "campaignsPayment", "loyalty"])
    expect(order).not.toHaveProperty(gone);
  const text = JSON.stringify(order);
  for (const gone of ["groupCode", "itemUuid", "factor", "indentifierCode", "cardNumber", "avaliableCredit"])
    expect(text).not.toContain(gone);
  expect(cartToOrderConverter(cart)).toEqual(order);
  expect(JSON.stringify(cart)).toBe(before);
});

test.each<[what: string, payment: object, converted: object]>([
  [
    "a wallet",
    {
      type: "SaleEWalletPayment",
      transactionId: "T1",
      remoteTerminalId: "R1",
      walletId: "7",
      walletName: "Carteira",
      walletProductType: "DEBIT",
      walletPaymentDocument: "52998224725",
      acquirerName: "REDE",
    },
    {
      paymentTransactionId: "T1",
      paymentTerminalId: "R1",
      eWalletCode: "7",
      eWalletName: "Carteira",
      billedPaymentMethod: "DEBIT",
      customer: { documentType: "CPF", document: "52998224725" },
      paymentAuthorizerName: "REDE",
    },
  ],
  [
    "a link's payer",
    { type: "SalePixPayment", paymentCustomer: { name: "Bia", cardCode: "1" }, customer: { name: "Ana" } },
    { customer: { name: "Bia" } },
  ],
  [
    "a voucher's customer",
    { voucherNumber: "3001", customer: { name: "Ana" } },
    { customer: { name: "Ana" } },
  ],
])("the payment of %s is called as orders call it", (_what, payment, converted) => {
  const { cart } = sold({ paymentValue: 10, ...payment });
  expect(cartToOrderConverter(cart).orderPayments).toEqual([{ paymentValue: 10, ...converted }]);
});
