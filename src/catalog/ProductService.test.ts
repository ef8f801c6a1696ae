import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { openSale, product, signedIn } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";
import type { ProductRestriction, RestrictionType } from "./SaleInfo";

const restricted = (...restrictions: (ProductRestriction | RestrictionType)[]) =>
  product({ restrictions: restrictions.map((each) => (typeof each === "string" ? { type: each } : each)) });

const FOREST = "Produto de Origem Florestal. Identificação do cliente obrigatória.";
const MINORS = "VENDA PROIBIDA PARA MENORES DE 18 ANOS. Identificação do cliente OBRIGATÓRIA";
const PERMISSION = "Produto com restrição, permissão requerida.";
const BLOCKED = "Produto bloqueado para venda.";

test.each([
  { item: product(), told: [], blocked: false },
  { item: restricted("INHALING"), told: [], blocked: false },
  {
    item: restricted(
      { type: "GENERIC", warningMessage: "Frágil" },
      { type: "GENERIC", warningMessage: "Caro" },
    ),
    told: ["Produto com restrição. Motivo: Frágil"],
    blocked: false,
  },
  { item: restricted({ type: "DOF", warningMessage: "" }), told: [FOREST], blocked: true },
  { item: restricted("DOF", "SALE_RESTRICTION"), withCustomer: true, told: [], blocked: false },
  { item: restricted("PERMISSION_RESTRICTION"), told: [PERMISSION], blocked: true },
  { item: restricted("PERMISSION_RESTRICTION"), granted: true, told: [PERMISSION], blocked: false },
  {
    item: restricted("BLOCKED", "PERMISSION_RESTRICTION", "SALE_RESTRICTION", "GENERIC"),
    granted: true,
    told: ["Produto com restrição.", MINORS, PERMISSION, BLOCKED],
    blocked: true,
  },
])(
  "restrictions are told one after another: $told",
  async ({ item, told, blocked, withCustomer, granted }) => {
    const { app } = openSale();
    const events: string[] = [];
    const permissionStep = async ({ type }: ProductRestriction) => {
      events.push(type);
      return false;
    };
    const outcome = app.productService.handleItemBlockingRestrictions(
      item,
      !withCustomer,
      granted ? permissionStep : undefined,
    );
    await settled();
    while (app.popups.layers.length) {
      expect(app.popups.layers).toHaveLength(1);
      events.push(String(popupOf(app).request.message));
      await tap(app, "OK");
    }
    expect(await outcome).toBe(blocked);
    const expected = granted
      ? told.flatMap((text) => (text === PERMISSION ? [text, "PERMISSION_RESTRICTION"] : text))
      : told;
    expect(events).toEqual(expected);
  },
);

test("products come with numbers where sums need them, or without", async () => {
  const world = await signedIn();
  const items = [
    { unitValue: "9.90", quantitySold: 7 },
    { unitValue: "?", productType: "MINIMUM_SALE_UNIT", minimumSaleUnit: null },
    { unitValue: null, productType: "MINIMUM_SALE_UNIT", minimumSaleUnit: "2.5" },
  ];
  await disturb(world, { path: "/v1/products/saleinfo", status: 200, body: { items } });
  expect((await world.app.productService.search({ code: "1" })).items).toMatchObject([
    { unitValue: 9.9, quantitySold: 1 },
    { unitValue: undefined, quantitySold: 1, minimumSaleUnit: 1 },
    { unitValue: undefined, quantitySold: 2.5, minimumSaleUnit: 2.5 },
  ]);
});

test("a product's picture is found by its EAN, or by its code where that is set", () => {
  const { app } = openSale();
  const { config } = app.configService;
  config.quorwebservices = { host: "retaguarda", port: 8443, secure: true };
  const item = product({ automationCode: "7891" });
  const address = () => app.productService.getProductImageUrl(item);
  expect(address()).toBe("https://retaguarda:8443/quor-webservices/v1/images/products/ean/7891/7891");
  config.business.product_url_code_type = "PRODUCT_CODE";
  expect(address()).toBe("https://retaguarda:8443/quor-webservices/v1/images/products/code/1001/1001");
});
