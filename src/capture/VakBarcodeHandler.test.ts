import { beforeEach, expect, test, vi } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { onHandheld } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";
import type { World } from "../../sandbox/world";
import type { App } from "../app";
import type { TagsReaderModal } from "./vak/TagsReaderModal";

const CANCELLED = "Leitura de etiquetas cancelada! Produto não será adicionado ao carrinho!";
/** The tag on this piece of a product. */
const tag = (piece: string, sku = "2004") => `000001${sku.padStart(8, "0")}01${piece}7`;

let world: World;
let app: App;
beforeEach(async () => {
  world = await onHandheld();
  app = world.app;
  const { business } = app.configService.config;
  Object.assign(business, { custom_barcode_handler: "VAK", enables_automatic_addition_to_cart: true });
  app.configService.updateAppSettings();
  await app.screens.go("calderine.camera-product-search");
});

const read = async (code: string) => {
  await world.clock.advance(2000);
  world.camera.read(code);
  await settled();
};
const shown = () => String(popupOf(app).request.message);
const hear = async () => {
  const message = shown();
  await tap(app, "OK");
  return message;
};
const tagsReader = () => {
  const window = app.popups.layers.find((layer) => layer.kind === "window");
  return (window as { ctrl: TagsReaderModal } | undefined)?.ctrl as TagsReaderModal;
};
const title = () => tagsReader()?.title;
const sold = () => app.cartService.cart.fiscalItems.map(({ productCode }) => productCode);

test("only this edition takes 18 characters for a tag", async () => {
  const { configService } = app;
  const codeIn = (code: string) => app.customBarcodeHandler.extractProductCode(code);
  expect([tag("1", "42"), "1".repeat(17), "1".repeat(19)].map(codeIn)).toEqual([
    "42",
    "1".repeat(17),
    "1".repeat(19),
  ]);
  // Without a number in it, the tag itself is the code. No product has it.
  expect(codeIn(tag("1", "ABCDEFGH"))).toBe(tag("1", "ABCDEFGH"));
  configService.config.business.custom_barcode_handler = "";
  configService.updateAppSettings();
  expect(codeIn(tag("1", "42"))).toBe(tag("1", "42"));
});

test("a product of one piece is sold by its internal tag, or by both", async () => {
  await read(tag("1", "1001"));
  expect([sold(), title()]).toEqual([["1001"], undefined]);

  await read(tag("0", "1002"));
  expect(title()).toBe("Etiqueta Interna");
  expect(await hear()).toBe("Por favor, efetue a leitura da etiqueta interna do produto!");
  for (const [code, refusal] of [
    ["789", "Código '789' não é uma etiqueta válida!"],
    [tag("1", "1001"), "Código do produto da etiqueta '00001001' é diferente da anterior '00001002'!"],
    [tag("0", "1002"), `Etiqueta lida '${tag("0", "1002")}' é uma etiqueta externa!`],
    [tag("2", "1002"), `Etiqueta lida '${tag("2", "1002")}' não é etiqueta interna!`],
  ] as const) {
    await read(code);
    expect(await hear()).toBe(refusal);
  }
  await read(tag("1", "1002"));
  expect([sold(), title()]).toEqual([["1001", "1002"], undefined]);
  // The screen's own camera goes on reading.
  await read("1003");
  expect(sold()).toEqual(["1001", "1002", "1003"]);
});

test("a kit is sold when every piece was read, each once", async () => {
  await read(tag("1"));
  expect([title(), await hear()]).toEqual([
    "Leitura de Kit (1/3)",
    "Por favor, efetue a leitura da etiqueta do próximo ítem!",
  ]);
  await read(tag("1"));
  expect(await hear()).toBe(`Etiqueta '${tag("1")}' já foi lida!`);
  await read(tag("2"));
  expect(title()).toBe("Leitura de Kit (2/3)");
  await hear();
  await read(tag("3"));
  expect([sold(), app.popups.layers]).toEqual([["2004", "2005", "2006"], []]);
});

test("the internal tag can be typed, and who may do so sells the kit as it is", async () => {
  app.configService.config.business.self_authorizer = true;
  await read(tag("0"));
  await hear();
  const reader = tagsReader();
  reader.typeInternalTag();
  const { input } = popupOf(app).request;
  for (const [typed, refusal] of [
    ["", "Informe um código de etiqueta interna!"],
    [tag("2"), `Etiqueta lida '${tag("2")}' não é etiqueta interna!`],
  ] as const) {
    Object.assign(input ?? {}, { value: typed });
    await tap(app, "OK");
    expect(await hear()).toBe(refusal);
  }
  Object.assign(input ?? {}, { value: tag("1") });
  await tap(app, "OK");
  await hear();
  expect(title()).toBe("Leitura de Kit (1/3)");
  await reader.goOnIncomplete();
  await settled();
  expect(sold()).toEqual(["2004", "2005", "2006"]);
});

test("without all its tags a product is not sold, as the operator hears", async () => {
  const error = vi.spyOn(app.logService, "error");
  await read(tag("0"));
  await hear();
  tagsReader().cancel();
  await settled();
  expect(await hear()).toBe(CANCELLED);

  const path = "/v1/products/additional-info";
  await disturb(world, { path, status: 200, body: { additionalInfo: { QTD_ITENS_KIT: "0" } } });
  await read(tag("1"));
  expect(await hear()).toContain(
    "Não foi possível obter informações sobre a quantidade de ítens do produto '2004'!",
  );
  expect(String(error.mock.calls.at(-2))).toContain("Total de ítens do produto inválido: 0");
  expect(sold()).toEqual([]);
});
