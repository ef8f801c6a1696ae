import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { product, signedIn } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import type { SupervisorForm } from "../shell/SupervisorForm";
import type { DiscountLimit } from "./DiscountService";
import type { IncludeDiscountsCtrl } from "./IncludeDiscountsCtrl";

const ABOVE = "Valor do desconto supera o permitido!";
const BELOW = "Valor do desconto abaixo do permitido!";

/** Opens the screen for three pairs of shoes at R$ 100.00 each, or for the whole sale. */
async function open(discount: DiscountLimit = {}, isForSale = false) {
  const world = await signedIn();
  const { app } = world;
  app.cartService.addItem(product({ productCode: "1003", unitValue: 100, quantitySold: 3 }));
  const { cart } = app.cartService;
  const [item] = cart.fiscalItems;
  const [type, code] = isForSale ? ["3", "12"] : ["2", "11"];
  const discountData = {
    rule: { code, description: "Regra", discount },
    type: { code: type, description: "Tipo" },
    item: isForSale ? undefined : item,
  };
  await app.screens.go("calderine.includediscounts", { discountData });
  const ctrl = app.screens.current?.ctrl as IncludeDiscountsCtrl;
  const include = async (typed: number, valueType: "VALUE" | "PERCENT" = "VALUE") => {
    ctrl.selectType(valueType);
    ctrl.data[valueType === "VALUE" ? "dataValue" : "dataPercent"] = typed;
    void ctrl.include();
    await settled();
  };
  const allow = async (username: string, password = "1234") => {
    Object.assign(popupOf(app).ctrl as SupervisorForm, { username, password });
    await tap(app, "Autorizar");
  };
  const screen = () => app.screens.current?.state.name;
  const asked = () => callsTo(world, isForSale ? "/authorization/coupon" : "/authorization/item");
  return { world, app, cart, item, include, allow, asked, screen };
}

test.each<[typed: number, valueType: "VALUE" | "PERCENT", limit: DiscountLimit, message: string | undefined]>(
  [
    [30.01, "VALUE", { min: 5, max: 10, type: "PERCENT" }, ABOVE],
    [14.99, "VALUE", { min: 5, max: 10, type: "PERCENT" }, BELOW],
    [15, "VALUE", { min: 5, max: 10, type: "PERCENT" }, undefined],
    [30.01, "VALUE", { min: 5, max: 30, type: "VALUE" }, ABOVE],
    [40, "PERCENT", { min: 1, max: 30, type: "VALUE" }, ABOVE],
    [4, "PERCENT", { min: 5, max: 10, type: "PERCENT" }, BELOW],
    [0, "VALUE", { min: 5, max: 10, type: "VALUE" }, undefined],
    [10, "VALUE", { min: 5, max: null as never }, undefined],
  ],
)("typed %d (%s) against %o", async (typed, valueType, limit, message) => {
  const { app, include, asked } = await open(limit);
  await include(typed, valueType);
  expect(await asked()).toHaveLength(message ? 0 : 1);
  if (message) expect(popupOf(app).request.message).toBe(message);
});

test("what the operator may grant himself takes the place of what he gave before", async () => {
  const { cart, item, include, screen } = await open();
  for (const source of ["RULE", "MANUAL_RULE"]) item?.replaceDiscount({ source, value: 1 });
  await include(10);
  // Each pair gets a third of the discount.
  expect(item?.discounts).toMatchObject([
    { source: "RULE", value: 1 },
    { source: "MANUAL_RULE", type: "VALUE", value: 3.33, factor: 3, externalId: "11" },
  ]);
  expect(cart.totalValue).toBe(287.01);
  await expect.poll(screen).toBe("calderine.cart");
});

test("a supervisor decides about higher discounts, and may try again", async () => {
  const { app, item, include, allow, asked } = await open();
  await include(20, "PERCENT");
  expect(popupOf(app).request).toMatchObject({
    title: "Erro!",
    message: "O pedido não foi autorizado, por favor, verifique a alçada do usuário informado",
  });
  await tap(app, "Ok");
  await allow("supervisor", "errada");
  expect(popupOf(app).request.message).toContain("Usuário/Senha incorretos");
  await tap(app, "Ok");
  expect(popupOf(app).ctrl).toMatchObject({ username: "", password: "" });
  await allow("supervisor");
  expect([item?.totalExhib, app.popups.layers]).toEqual([240, []]);

  const [own, , supervisors] = (await asked()).map(({ body }) => body);
  const discountRuleInfo = { discountValue: 20, discountType: "PERCENT" };
  expect(own).toMatchObject({ user: { username: "operador" }, authorizer: null, discountRuleInfo });
  expect(supervisors).toMatchObject({ authorizer: { username: "supervisor" }, discountRuleInfo });
});

test("for the whole sale only the back office judges the amount", async () => {
  const { cart, include, asked, screen } = await open({ min: 1, max: 5, type: "VALUE" }, true);
  await include(8);
  expect(cart).toMatchObject({
    totalValue: 292,
    discounts: [{ source: "RULE", value: 8, externalId: "12" }],
  });
  await expect.poll(screen).toBe("calderine.purchasesummary");
  const [{ body }] = await asked();
  expect(body).toMatchObject({ fiscalItems: [{ productCode: "1003", quantitySold: 3 }] });
});

test.each([
  [{ status: 503, body: { message: "Em manutenção." } }, "Em manutenção."],
  [{ status: 200, body: { authorizationInfo: "AUTHORIZED" } }, "Ocorreu um erro ao processar o desconto"],
  [{ status: 200, body: { authorizationInfo: "AUTHORIZED", discountValue: 100.01 } }, "Desconto inválido"],
] as const)("a product keeps its price when the answer is %o", async (fault, message) => {
  const { world, app, item, include, screen } = await open();
  await disturb(world, { path: "/v1/discount/rules/authorization/item", ...fault });
  await include(10);
  expect(popupOf(app).request.message).toBe(message);
  expect([item?.totalExhib, screen()]).toEqual([300, "calderine.includediscounts"]);
});
