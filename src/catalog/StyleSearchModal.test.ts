import { beforeEach, expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { World } from "../../sandbox/world";
import type { App } from "../app";
import type { StyleInfo } from "./ProductService";
import { StyleSearchModal } from "./StyleSearchModal";

let app: App;
beforeEach(() => {
  app = new World().app;
});

type Specs = Record<string, string | null>;

function style(definitions: string[], ...specs: Specs[]): StyleInfo {
  const products = specs.map((each, place) => ({ productCode: `P${place}`, specs: each }));
  return { name: "Camiseta", definitions, products };
}

/** Opens the window. `end` tells whether it has closed, and with which product. */
async function open(info: StyleInfo) {
  const chooser = new StyleSearchModal(app, info);
  const end: { productCode?: string | undefined; over: boolean } = { over: false };
  void chooser.open().then((productCode) => Object.assign(end, { productCode, over: true }));
  await settled();
  return { chooser, end };
}

test("one choice after another leads to a single product", async () => {
  const info = style(
    ["Cor", "Tamanho", "Gola"],
    { Cor: "Azul", Tamanho: "9" },
    { Cor: "Azul", Tamanho: "10" },
    { Cor: "Azul", Tamanho: "M" },
    { Cor: "Azul", Tamanho: "GG" },
    { Cor: "Azul", Tamanho: null },
    { Cor: "Verde", Tamanho: "P" },
  );
  const { chooser, end } = await open(info);
  expect([chooser.definition, chooser.values]).toEqual(["Cor", ["Azul", "Verde"]]);
  chooser.chooseItem("Azul");
  expect([chooser.definition, chooser.values]).toEqual(["Tamanho", ["10", "9", "GG", "M"]]);
  expect(end.over).toBe(false);

  chooser.chooseItem("GG");
  await settled();
  expect(end).toEqual({ productCode: "P3", over: true });
  expect(app.popups.layers).toEqual([]);
  expect(info.definitions).toEqual(["Gola"]);
});

test("a single product is offered too, and can be declined", async () => {
  const { chooser, end } = await open(style(["Cor"], { Cor: "Azul" }));
  expect(chooser.values).toEqual(["Azul"]);
  chooser.close();
  await settled();
  expect(end).toEqual({ productCode: undefined, over: true });
});

test("when nothing tells the products apart the last offer stays", async () => {
  const { chooser, end } = await open(style(["Cor", "Gola"], { Cor: "Azul" }, { Cor: "Azul" }));
  for (const message of [
    "Não foram encontrados valores para a definição Gola!",
    "Nenhuma outra característica encontrada e existem múltiplos produtos!",
  ]) {
    chooser.chooseItem("Azul");
    expect(popupOf(app).request.message).toBe(message);
    await tap(app, "OK");
  }
  expect([chooser.values, end.over]).toEqual([["Azul"], false]);
});

test.each([
  ["Dados dos modelos inválidos!", style([], { Cor: "Azul" })],
  ["Dados dos modelos inválidos!", style(["Cor"])],
  ["Dados dos modelos inválidos!", { ...style(["Cor"], { Cor: "Azul" }), name: "" }],
  ["Não foram encontrados valores para a definição Cor!", style(["Cor"], { Gola: "V" })],
])("%s: nothing opens", async (message, info) => {
  const { end } = await open(info);
  expect(popupOf(app).request.message).toBe(message);
  expect(app.popups.layers).toHaveLength(1);
  expect(end).toEqual({ productCode: undefined, over: true });
});
