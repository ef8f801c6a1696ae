import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { product, signedIn } from "../../sandbox/sale";
import type { CartItem } from "../cart/CartItem";
import { HIDDEN_DISCOUNTS_EXHIBITION } from "../shell/permissions";
import type { SupervisorForm } from "../shell/SupervisorForm";
import type { ScreenName, ScreenParams } from "../shell/states";
import type { DiscountRule } from "./DiscountService";
import type { ProductDiscountsCtrl } from "./ProductDiscountsCtrl";

const rule = (fields: Partial<DiscountRule> = {}): DiscountRule => ({
  code: "7",
  description: "Peça de mostruário",
  discount: { max: 10, type: "PERCENT" },
  ...fields,
});
const hidden = rule({ code: "8", hidden: true });

/** Opens the screen for a product of R$ 50.00 that was just added, or with other parameters. */
async function open(
  discountRules: DiscountRule[],
  more: ScreenParams<"calderine.productdiscounts"> = {},
  setUp?: (world: Awaited<ReturnType<typeof signedIn>>) => void,
) {
  const world = await signedIn();
  const { app } = world;
  app.cartService.addItem(product({ unitValue: 50, quantitySold: 2 }));
  setUp?.(world);
  const { cart } = app.cartService;
  const [item] = cart.fiscalItems;
  const type = { code: "1", description: "Negociação", discountRules };
  await app.screens.go("calderine.productdiscounts", {
    item,
    automatic: true,
    discountResult: { discountRuleTypes: [type] },
    prevState: "calderine.productsearch",
    ...more,
  });
  const ctrl = app.screens.current?.ctrl as ProductDiscountsCtrl;
  await settled();
  return { app, cart, item, type, ctrl, screen: () => app.screens.current?.state.name };
}
const ofSale = { item: undefined, discountResult: undefined };

test("the limit becomes the discount of each unit, in the place of the one before", async () => {
  const { cart, item, ctrl, screen } = await open([rule(), rule({ code: "9" })]);
  item?.replaceDiscount({ source: "RULE", value: 30 });
  expect([ctrl.price, ctrl.priceAfter(rule())]).toEqual([50, 45]);
  await ctrl.select(rule());
  expect(item?.discounts).toMatchObject([
    { source: "RULE", type: "PERCENT", value: 10, factor: 2, externalId: "7" },
  ]);
  expect([cart.totalValue, screen()]).toEqual([90, "calderine.productsearch"]);
});

test.each([
  [{ max: 49.01, type: "VALUE" }, "deixa produto com valor negativo!"],
  [{ max: 49, type: "VALUE" }, "Desconto inválido"],
] as const)("a product is neither given away nor paid for: %o", async (discount, message) => {
  const { app, item, ctrl, screen } = await open([rule({ discount })]);
  app.cartService.decrementInCart(item as CartItem);
  item?.replaceDiscount({ source: "PRICE_CHANGE", value: 1 });
  await ctrl.select(rule({ discount }));
  expect(popupOf(app).request.message).toContain(message);
  expect([item?.totalExhib, screen()]).toEqual([49, "calderine.productdiscounts"]);
});

test.each<[what: string, unitValue: number, lowered: number, prices: number[]]>([
  ["a product", 24.9, 0, [24.9, 18.67]],
  ["one whose price was lowered", 159.9, 59.9, [100, 60.02]],
])("the price that the screen promises is charged: %s", async (_what, unitValue, lowered, prices) => {
  const quarter = rule({ discount: { max: 25, type: "PERCENT" } });
  const { item, ctrl } = await open([quarter], {}, ({ app }) => {
    const [line] = app.cartService.cart.fiscalItems;
    Object.assign(line, { unitValue, quantitySold: 1 });
    line.replaceDiscount({ source: "PRICE_CHANGE", value: lowered });
  });
  expect([ctrl.price, ctrl.priceAfter(quarter)]).toEqual(prices);
  await ctrl.select(quarter);
  expect(item?.totalExhib).toBe(prices[1]);
});

test("the price of a whole sale is promised as it is charged: a warranty costs what it costs", async () => {
  const { cart, ctrl } = await open([], { ...ofSale, discountType: { discountRules: [rule()] } }, (world) =>
    world.app.cartService.addItem(product({ productCode: "4001", nonFiscalItems: [{ value: 300 }] })),
  );
  const promised = ctrl.priceAfter(rule());
  await ctrl.select(rule());
  expect([promised, cart.totalValue]).toEqual([399, 399]);
});

test("the whole sale gets its discount on the way to the summary", async () => {
  const { cart, type, ctrl, screen } = await open([], {
    ...ofSale,
    discountType: { discountRules: [rule()] },
  });
  expect(type.discountRules).toEqual([]);
  await ctrl.select(rule());
  expect(cart).toMatchObject({ totalValue: 90, discounts: [{ source: "RULE", value: 10, externalId: "7" }] });
  expect(screen()).toBe("calderine.purchasesummary");
});

test("where the operator says how much, the rule goes on to where he does", async () => {
  const { app, item, type, ctrl } = await open([], {
    automatic: undefined,
    discountResult: undefined,
    discountType: { code: "1", description: "Negociação", discountRules: [rule(), hidden] },
  });
  expect(ctrl.discounts).toHaveLength(2);
  await ctrl.select(rule());
  expect(app.screens.current).toMatchObject({
    state: { name: "calderine.includediscounts" },
    params: {
      discountData: { rule: rule(), type: { code: type.code, description: type.description }, item },
    },
  });
});

test.each<[name: string, rules: DiscountRule[], given: number]>([
  ["a single rule", [rule()], 1],
  ["one of several", [rule(), rule({ code: "9" })], 0],
  ["a hidden one", [hidden], 0],
  [
    "a hidden one of the operator's role",
    [{ ...hidden, discount: {}, roleBasedDiscounts: [{ roleId: "OPERADOR", value: { max: 5 } }] }],
    0,
  ],
])("discounts that come without a tap: %s", async (_name, rules, given) => {
  const { item } = await open(rules, {}, ({ app }) => {
    app.configService.config.business.discount_rule_automatic_application = true;
  });
  expect(item?.discounts).toHaveLength(given);
});

test("hidden discounts are shown by a supervisor, who stands on the line", async () => {
  const { app, item, ctrl } = await open([rule(), hidden]);
  const allow = async (username: string) => {
    Object.assign(popupOf(app).ctrl as SupervisorForm, { username, password: "1234" });
    await tap(app, "Autorizar");
  };
  void ctrl.toggleHiddenDiscounts();
  for (const [self_authorizer, refusal] of [
    [false, "Proibido auto serviço!"],
    [true, "Autorização negada!"],
  ] as const) {
    Object.assign(app.configService.config.business, { self_authorizer });
    await allow("operador");
    expect(popupOf(app).request.message).toBe(refusal);
    await tap(app, "OK");
    expect([ctrl.enableHiddenDiscounts, popupOf(app).ctrl]).toMatchObject([false, { password: "" }]);
  }
  await allow("supervisor");
  expect([ctrl.enableHiddenDiscounts, ctrl.discountsHidden]).toEqual([true, [hidden]]);
  await ctrl.select(hidden);
  expect(item).toMatchObject({ authorizers: { "hidden-discounts-exhibition": "1002" }, totalExhib: 90 });
});

test.each([
  [rule(), [[100, 45], [50, 90], [135]]],
  [
    hidden,
    [
      [100, 45],
      [50, 45, 45],
      [45, 45, 45],
    ],
  ],
])("what is chosen is for the unit that was added last: %o", async (chosen, expected) => {
  const { app, cart, ctrl } = await open([rule(), hidden], {}, (world) => {
    world.app.configService.config.business.item_multiplication_enabled = true;
    world.app.cartService.addItem(product({ unitValue: 50 }));
  });
  app.userService.currentUser.permissions = [HIDDEN_DISCOUNTS_EXHIBITION];
  await ctrl.toggleHiddenDiscounts();
  for (const totals of expected) {
    // A second tap changes no second unit.
    await Promise.all([ctrl.select(chosen), ctrl.select(chosen)]);
    expect(cart.fiscalItems.map(({ totalExhib }) => totalExhib)).toEqual(totals);
  }
});

test("what is chosen for a kit is for the one that was added last", async () => {
  const kit = ["2001", "2002"].map((productCode) =>
    product({ productCode, groupCode: "2001", unitValue: 50, quantitySold: 2 }),
  );
  const { cart, ctrl } = await open([rule()], {}, ({ app }) => {
    app.configService.config.business.item_multiplication_enabled = true;
    app.cartService.cart.fiscalItems.length = 0;
    for (const each of kit) app.cartService.addItem(each);
  });
  await ctrl.select(rule());
  expect(cart.fiscalItems.map(({ totalExhib }) => totalExhib)).toEqual([50, 50, 45, 50]);
  const [first, , second, last] = cart.fiscalItems.map(({ groupCode }) => groupCode);
  expect([first, second === last, second === first]).toEqual(["2001", true, false]);
});

test("an operator without a role gives nothing", async () => {
  const { app, item, screen } = await open([rule()], {}, ({ app }) => {
    app.configService.config.business.discount_rule_automatic_application = true;
    app.userService.currentUser.role = undefined;
  });
  expect(popupOf(app).request.message).toBe("Usuário não possui perfil!");
  await expect.poll(screen).toBe("calderine.productsearch");
  expect(item?.discounts).toEqual([]);
});

test.each<[ScreenParams<"calderine.productdiscounts">, ScreenName]>([
  [{ prevState: "calderine.barcode" }, "calderine.barcode"],
  [{ prevState: "calderine.productdetail" }, "calderine.productsearch"],
  [{ automatic: undefined }, "calderine.cart"],
  [ofSale, "calderine.purchasesummary"],
])("without a discount the sale goes on: %o", async (params, expected) => {
  const { app, ctrl } = await open([rule()], params);
  const ways: string[] = [];
  app.screens.beforeMove(({ to }) => void ways.push(to.name));
  await ctrl.goOn();
  expect(ways[0]).toBe(expected);
});
