import { expect, test } from "vitest";
import { popupOf } from "../../sandbox/operator";
import { product, signedIn } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";
import type { purchaseSummaryCtrl } from "./purchaseSummaryCtrl";

async function open() {
  const world = await signedIn();
  const { app } = world;
  app.cartService.addItem(product({ marketingCode: "101" }));
  await app.screens.go("calderine.purchasesummary");
  const ctrl = app.screens.current?.ctrl as purchaseSummaryCtrl;
  return { world, app, cart: app.cartService.cart, ctrl, screen: () => app.screens.current?.state.name };
}

test("the sale may have one discount by rule, which the operator finds here", async () => {
  const { app, cart, ctrl, screen } = await open();
  expect(ctrl.takesDiscount).toBe(true);
  await ctrl.showDiscountsTypes();
  await expect.poll(screen).toBe("calderine.productdiscounts");
  expect(app.screens.current?.params).toMatchObject({
    automatic: undefined,
    discountType: { description: "Fechamento da venda" },
  });
  cart.discounts.push({ source: "RULE", value: 1 });
  expect(ctrl.takesDiscount).toBe(false);
});

test.each([
  [{ status: 200, body: { discountRuleTypes: [] } }, "Não existe descontos cadastrados."],
  [{ status: 500, body: { message: "Em manutenção." } }, "Em manutenção."],
  [{ status: 500 }, "Erro ao buscar descontos!"],
] as const)("without discounts the operator hears why: %o", async (fault, message) => {
  const { world, app, ctrl, screen } = await open();
  await disturb(world, { path: "/v1/discount/rules/search/coupon", ...fault });
  void ctrl.showDiscountsTypes();
  await expect.poll(() => popupOf(app).request.message).toBe(message);
  expect(screen()).toBe("calderine.purchasesummary");
});

test("what an order has paid already is not paid again", async () => {
  const { app, cart, ctrl, screen } = await open();
  app.cartService.preConfirmedPayments = [{ type: "SaleTEFPayment", paymentValue: 10 }];
  await ctrl.doAction();
  expect([cart.salePayments.length, screen()]).toEqual([1, "calderine.paymentresult"]);
});

test("a store that has to know its customers asks for them, whatever the products", async () => {
  const { app, ctrl, screen } = await open();
  const { business } = app.configService.config;
  business.customer_identification_required = true;
  business.no_fiscal_identification_marketing_codes = ["10.*"];
  await ctrl.doAction();
  expect([popupOf(app).request.message, screen()]).toEqual([
    "Favor identificar cliente!",
    "calderine.purchasesummary",
  ]);
});
