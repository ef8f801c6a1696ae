import { expect, test } from "vitest";
import { cardPrefixes, labelMap, planProviders, upperCaseMap } from "./parameterValues";

const map = upperCaseMap("Mapa");
const labels = labelMap("Textos");
const builtIn = { DEFAULT: "Prazo" };

test.each([
  [
    planProviders,
    "CREDIT=HALVIX, 30000; DEBIT = HALVIX",
    { CREDIT: { id: "HALVIX", timeout: "30000" }, DEBIT: { id: "HALVIX" } },
    0,
  ],
  [planProviders, "CREDIT=HALVIX,;CREDIT=TAVO,9,8", { CREDIT: { id: "TAVO", timeout: "9" } }, 0],
  [planProviders, "CREDIT=HALVIX,abc", { CREDIT: { id: "HALVIX" } }, 1],
  [planProviders, "CREDIT;=HALVIX;CREDIT=", null, 3],
  [planProviders, null, null, 0],
  [map, " a = b ;c=d;", { A: "B", C: "D" }, 1],
  [map, "x=y=;=y;x", null, 3],
  [map, "x=y=z", { X: "Y" }, 0],
  [map, "", null, 0],
  [labels, "pickup=Retirada na loja", { PICKUP: "Retirada na loja" }, 0],
  [labels, "pickup", builtIn, 1],
  [cardPrefixes, "123456, 1234567; 654321", ["123456", "654321"], 1],
  [cardPrefixes, false, [], 0],
])("%o of %s", (convert, value, expected, warnings) => {
  const heard: string[] = [];
  expect(convert(value, builtIn, (text) => heard.push(text))).toEqual(expected);
  expect(heard).toHaveLength(warnings);
});
