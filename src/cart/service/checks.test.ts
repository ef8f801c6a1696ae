import { expect, test } from "vitest";
import { settled } from "../../../sandbox/devices/handClock";
import { popupOf, tap } from "../../../sandbox/operator";
import { openSale, product } from "../../../sandbox/sale";
import type { CartCustomer } from "../../customer/CartCustomer";
import { Visit } from "../../shell/Visit";
import type { LineSource } from "../CartItem";

const warranty = { nonFiscalOperationType: "EXTENDED_WARRANTY", value: 1 };
const theft = { nonFiscalOperationType: "THEFT_FURTH_INSURANCE", value: 1 };
const known: CartCustomer = { document: "52998224725" };
const atHome: CartCustomer = { ...known, address: { city: "São Paulo" } };

test.each<[customer: CartCustomer | undefined, fields: Partial<LineSource>, refusal: string | undefined]>([
  [undefined, {}, undefined],
  [
    undefined,
    { nonFiscalItems: [theft] },
    "Produto com seguro contra roubo e furto. Identificação do cliente",
  ],
  [known, { nonFiscalItems: [theft, warranty] }, "Produto com garantia estendida. Favor informar o endereço"],
  [atHome, { nonFiscalItems: [theft, warranty] }, undefined],
  [undefined, { restrictions: [{ type: "DOF" }] }, "Produto de Origem Florestal."],
  [undefined, { restrictions: [{ type: "SALE_RESTRICTION" }] }, "VENDA PROIBIDA PARA MENORES DE 18 ANOS."],
  [known, { restrictions: [{ type: "DOF" }, { type: "SALE_RESTRICTION" }] }, undefined],
  [{ customerId: "8" }, { restrictions: [{ type: "SALE_RESTRICTION" }] }, undefined],
  [{ covenants: [{ covenantCode: "0001" }] }, { restrictions: [{ type: "DOF" }] }, "Produto de Origem"],
  [known, { restrictions: [{ type: "BLOCKED" }] }, "Camiseta: Produto bloqueado para venda."],
  [known, { restrictions: [{ type: "BLOCKED" }], orderNumber: "501" }, undefined],
])("customer %o, line %o: %s", async (customer, fields, refusal) => {
  const { sale, cart } = openSale();
  sale.addItem(product());
  sale.addItem(product(fields));
  cart.customer = customer;
  const check = sale.validateIfCartHasDofOrSaleRestrictionProduct();
  if (refusal)
    await expect(check).rejects.toMatchObject({
      kind: "SaleRestrictionError",
      message: expect.stringContaining(refusal),
    });
  else await check;
});

test("recalled goods are handed over only as far as an order has them", async () => {
  const { sale, cart } = openSale();
  const cheese = product({ restrictions: [{ type: "BLOCKED" }] });
  cart.orderChecking = { orders: [{ fiscalItems: [cheese] }] };
  sale.addItem(cheese);
  await sale.validateIfCartHasDofOrSaleRestrictionProduct();
  sale.addItem(cheese);
  await expect(sale.validateIfCartHasDofOrSaleRestrictionProduct()).rejects.toThrow("bloqueado");
});

test("a partner product is looked at where tags are read", async () => {
  const { app, sale } = openSale();
  sale.addItem(product({ productType: "PARTNER" }));
  await sale.validateIfCartHasPartnerProduct();
  app.configService.config.business.enables_rfid_reading = true;
  const check = sale.validateIfCartHasPartnerProduct();
  expect(popupOf(app).request.message).toBe("Existe item parceirado! Valide!");
  await tap(app, "OK");
  await check;
});

test("gift receipts: one at least, and no more than units sold in the store", async () => {
  const { app, sale } = openSale();
  const visit = new Visit(app.platform.clock);
  sale.addItem(product({ quantitySold: 2 }));
  sale.addItem(product({ productCode: "1002", quantitySold: 0.004 }));
  sale.addItem(product({ quantitySold: 5, deliveryOption: "PICK_UP_IN_STORE" }));
  expect(await sale.addExchangeCoupon(false, visit)).toBe(0);
  expect(sale.params).not.toHaveProperty("exchangeReceiptQuantity");

  const answer = async (digits: string) => {
    const { subtitle, input } = popupOf(app).request;
    expect(subtitle).toBe("Informe a quantidade de cupons. Mín 1 e Máx.: 3");
    if (input) input.value = digits;
    await tap(app, "OK");
  };
  const quantity = sale.addExchangeCoupon(true, visit);
  await settled();
  await answer("4");
  expect(popupOf(app).request.message).toContain("no mínimo 1 e no máximo 3.");
  await tap(app, "OK");
  await answer("3");
  expect([await quantity, sale.params?.exchangeReceiptQuantity]).toEqual([3, 3]);

  const declined = sale.addExchangeCoupon(true, visit);
  await settled();
  await tap(app, "Cancel");
  await tap(app, "Cancelar");
  expect([await declined, sale.params?.exchangeReceiptQuantity]).toEqual([0, 0]);
});
