import { beforeEach, describe, expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { product, signedIn } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import type { World } from "../../sandbox/world";
import type { App } from "../app";
import type { Layer } from "../shell/Popups";
import type { ProductCtrl, ProductSearchParams } from "./ProductCtrl";
import type { StyleSearchModal } from "./StyleSearchModal";

const IMEI = "490154203237518";

let world: World;
let app: App;
let search: ProductCtrl;
beforeEach(async () => {
  world = await signedIn();
  app = world.app;
  await app.screens.go("calderine.productsearch");
  search = app.screens.current?.ctrl as ProductCtrl;
});

const screen = () => app.screens.current?.state.name;
const given = () => app.screens.current?.params ?? {};
const isOpen = (kind: Layer["kind"]) => app.popups.layers.some((layer) => layer.kind === kind);
const shown = () => isOpen("popup") && popupOf(app).request.message;

/** Settles when the search has ended. Some searches first need an answer of the operator. */
function searchBy(fields: Partial<ProductSearchParams>): Promise<void> {
  Object.assign(search.productSearchParams, fields);
  return search.doSearch();
}

/** Searches in vain. Returns the text of the popup, which the operator closes with "OK". */
async function reasonFor(fields: Partial<ProductSearchParams>): Promise<unknown> {
  const end = searchBy(fields);
  await expect.poll(shown).not.toBe(false);
  const reason = shown();
  await tap(app, "OK");
  await end;
  return reason;
}

test.each([
  [{}, false],
  [{ productDescription: "ca" }, false],
  [{ productDescription: "cam" }, true],
  [{ automationCode: "1" }, true],
  [{ styleCode: "1" }, true],
  [{ productId: "1" }, true],
])("%o is enough to search by: %s", (fields, isEnough) => {
  Object.assign(search.productSearchParams, fields);
  expect(!search.validateFields()).toBe(isEnough);
});

test("text in one field shuts the others", () => {
  search.productSearchParams.styleCode = "7";
  expect([search.isShut("styleCode"), search.isShut("automationCode")]).toEqual([false, true]);
  search.productSearchParams.styleCode = "";
  expect(search.isShut("automationCode")).toBe(false);
});

describe("a search", () => {
  test("by a scanner that types needs no field with the focus", async () => {
    search.productSearchParams.productDescription = "cam";
    world.device.press("Enter");
    world.device.type("0012");
    await settled();
    expect(await callsTo(world, "/saleinfo")).toMatchObject([{ query: { code: "0012" } }]);
  });

  test("during which another code is read leaves that one to be read again", async () => {
    await disturb(world, { path: "/v1/products/saleinfo", delay: 1000 });
    const found = searchBy({ automationCode: "1001" });
    await settled();
    world.device.type("1002");
    await world.clock.advance(1000);
    await found;
    expect(given().currentItem).toMatchObject({ productCode: "1001" });
    await world.clock.advance(0);
    expect(`${shown()}`).toContain("Leia novamente:<br><b>1002</b>");
  });

  test("that finds nothing is told before the next code is searched", async () => {
    for (const code of ["9999", "1001"]) world.device.type(code);
    await settled();
    expect(shown()).toBe("Nenhum produto foi encontrado com o filtro informado!");
    expect(screen()).toBe("calderine.productsearch");
    // Enter taps the button of the popup.
    expect(world.device.press("Enter")).toBe(false);
    await tap(app, "OK");
    await expect.poll(screen).toBe("calderine.productdetail");
  });

  test("that finds one product opens its detail", async () => {
    await searchBy({ automationCode: "3002" });
    expect(screen()).toBe("calderine.productdetail");
    expect(given()).toMatchObject({
      currentItem: { productCode: "3002", quantitySold: 50 },
      prevState: "calderine.productsearch",
    });
  });

  test("that finds several opens their list", async () => {
    const items = [product(), product({ productCode: "1002" })];
    await disturb(world, { path: "/v1/products/saleinfo/summary", status: 200, body: { items } });
    await searchBy({ productDescription: "camiseta" });
    expect(screen()).toBe("calderine.productsearchresult");
    expect(given()).toMatchObject({ searchResult: items, prevState: "calderine.productsearch" });
    expect(await callsTo(world, "/summary")).toMatchObject([{ query: { description: "camiseta" } }]);
  });

  test("that finds nothing says so and empties the fields; one that fails keeps them", async () => {
    await disturb(world, { path: "/v1/products/saleinfo", status: 500, body: { message: "Em manutenção" } });
    expect(await reasonFor({ automationCode: "9999" })).toBe("Em manutenção");
    expect(search.productSearchParams.automationCode).toBe("9999");

    expect(await reasonFor({})).toBe("Nenhum produto foi encontrado com o filtro informado!");
    expect(search.productSearchParams.automationCode).toBe("");
  });

  test.each([
    [{ items: null }, "Nenhum produto foi encontrado com o filtro informado!"],
    [null, "Nenhum produto foi encontrado com o filtro informado!"],
    [{ items: "?" }, "Erro consultando produtos no servidor!"],
  ])("that is answered with %j says so in words for the operator", async (body, message) => {
    await disturb(world, { path: "/v1/products/saleinfo", status: 200, body });
    expect(await reasonFor({ automationCode: "1001" })).toBe(message);
  });

  test("takes texts for the numbers that they are", async () => {
    const screws = { productCode: "3002", productType: "MINIMUM_SALE_UNIT" };
    const items = [
      { ...screws, unitValue: "0.35", minimumSaleUnit: "50" },
      { ...screws, unitValue: "?", minimumSaleUnit: 0 },
    ];
    await disturb(world, { path: "/v1/products/saleinfo", status: 200, body: { items } });
    await searchBy({ automationCode: "3002" });
    expect(given().searchResult).toMatchObject([
      { unitValue: 0.35, quantitySold: 50 },
      { unitValue: undefined, quantitySold: 1 },
    ]);
  });

  test("by the label of a partner product finds the product", async () => {
    await searchBy({ automationCode: "5001$102" });
    expect(given()).toMatchObject({ currentItem: { productCode: "5001" } });
  });

  test("that answers after the operator has left does nothing any more", async () => {
    await disturb(world, { path: "/v1/products/saleinfo", delay: 1000 });
    void searchBy({ automationCode: "1001" });
    await settled();
    await app.screens.go("calderine.financial");
    await world.clock.advance(1000);
    expect(screen()).toBe("calderine.financial");
    expect(app.popups.layers).toEqual([]);
  });
});

describe("an edition's tag", () => {
  const tag = "000000000010010200";
  beforeEach(() => {
    app.customBarcodeHandler = {
      extractProductCode: (code) => (code === tag ? "1001" : code),
      handleBarcode: async (code) => {
        if (code === tag) throw "Leitura de etiquetas cancelada!";
        return code;
      },
    };
  });

  test("is searched by the product in it, which opens only when the edition allows it", async () => {
    expect(await reasonFor({ automationCode: tag })).toBe("Leitura de etiquetas cancelada!");
    expect(await callsTo(world, "/saleinfo")).toMatchObject([{ query: { code: "1001" } }]);
    expect(screen()).toBe("calderine.productsearch");
    expect(search.productSearchParams.automationCode).toBe("");
  });
});

describe("a unique identifier", () => {
  test("leads to the product of that unit, which carries it", async () => {
    // Another product has this code as its barcode, as short codes are on scales.
    world.backOffice.data.products.unshift({ ...product({ productCode: "7001" }), automationCode: "4001" });
    await searchBy({ productId: `${IMEI} ` });
    expect(given().currentItem).toMatchObject({
      productCode: "4001",
      itemUuid: { type: "IMEI", value: IMEI },
    });
  });

  test.each([
    ["IMEI", `Já existe um item com o código  [${IMEI}] no carrinho.`, 0],
    ["ICCID", undefined, 1],
  ])("already sold as %s", async (type, message, calls) => {
    app.cartService.addItem(product({ itemUuid: { type, value: IMEI } }));
    const find = message ? reasonFor : searchBy;
    expect(await find({ productId: IMEI })).toBe(message);
    expect(await callsTo(world, "/lookup/uuid")).toHaveLength(calls);
  });

  test("that belongs to no product is not found", async () => {
    const path = "/v1/products/inventory/lookup/uuid";
    await disturb(world, { path, status: 200, body: { productInventories: [] } });
    expect(await reasonFor({ productId: "1" })).toBe("Nenhum produto foi encontrado com o filtro informado!");
    expect(app.busy.text).toBeUndefined();
  });
});

describe("a style", () => {
  const NOT_SOLD = "Produto de código '77' não pode ser vendido por modelo!";

  async function searchStyle(rule?: string) {
    const style = {
      name: "Camiseta gola V",
      definitions: ["Tamanho"],
      products: [{ productCode: "1001", specs: { Tamanho: "M" } }],
      additionalInfo: rule === undefined ? undefined : { IND_PERMITE_VENDA_MODELO: rule },
    };
    await disturb(world, { path: "/v1/products/style-info", status: 200, body: style });
    const end = searchBy({ styleCode: "77" });
    await settled();
    return { end };
  }
  const chooser = () => app.popups.layers.find((layer) => layer.kind === "window")?.ctrl as StyleSearchModal;

  test.each([
    ["1", true, false],
    ["2", false, NOT_SOLD],
    [" 3 ", false, undefined],
    ["", false, undefined],
    [undefined, false, undefined],
    ["4", true, false],
    ["x", true, false],
    ["  ", true, false],
  ])("with the sale rule '%s' opens its chooser: %s", async (rule, opens, message) => {
    app.userService.currentUser.permissions = [];
    await searchStyle(rule);
    expect(isOpen("window")).toBe(opens);
    expect(shown()).toBe(message);
  });

  test("needs nobody else where the operator may sell by it", async () => {
    await searchStyle("3");
    expect(chooser().values).toEqual(["M"]);
  });

  test("gives a product that is searched by its code and marked", async () => {
    const { end } = await searchStyle("1");
    chooser().chooseItem("M");
    await end;
    expect(given().currentItem).toMatchObject({ productCode: "1001", soldByStyle: true });
  });

  test("that nobody knows is told", async () => {
    await disturb(world, { path: "/v1/products/style-info", status: 200, body: "" });
    expect(await reasonFor({ styleCode: "77" })).toBe("Informações de modelo não retornadas!");
  });
});
