import { expect, test, vi } from "vitest";
import { openCart } from "../../../sandbox/cart";
import { popupOf, tap } from "../../../sandbox/operator";
import { product } from "../../../sandbox/sale";

type Units = [ean: string, units: number][];

const medicine = ([automationCode, quantitySold]: Units[number]) =>
  product({ productType: "PRESCRIPTION_CONTROLLED", automationCode, quantitySold });
const prescription = ([automationCode, quantity]: Units[number]) => ({
  code: "R1",
  items: [{ automationCode, quantity }],
});

test.each<[sold: Units, prescribed: Units, question: string | undefined, screen?: string]>([
  [[], [], undefined],
  [[["A", 2]], [["A", 2]], undefined],
  [
    [
      ["A", 1],
      ["A", 1],
    ],
    [["A", 2]],
    undefined,
  ],
  [[["A", 1]], [], "não adicionou nenhuma receita!", "prescriptions"],
  [[], [["A", 1]], "Existem menos produtos controlados", "productsearch"],
  [[["A", 1]], [["A", 2]], "Existem menos produtos controlados", "productsearch"],
  [
    [
      ["A", 1],
      ["B", 1],
    ],
    [["A", 1]],
    "Existe produto(s) sem receita(s).",
    "prescriptions",
  ],
  [[["A", 2]], [["A", 1]], "Existem mais produtos controlados", "prescriptions"],
])("medicines %j with prescriptions for %j", async (sold, prescribed, question, screen) => {
  const { app, cart, ctrl } = await openCart({}, product(), ...sold.map(medicine));
  cart.prescriptions = prescribed.map(prescription);
  expect(ctrl.validProductionControlled()).toBe(!question);
  if (!question) return;
  expect(`${popupOf(app).request.message}`).toContain(question);
  await tap(app, "OK");
  await vi.waitFor(() => expect(app.screens.current?.state.name).toBe(`calderine.${screen}`));
});

test("a supervisor may let the sale go on as it is", async () => {
  const { app, ctrl } = await openCart({}, medicine(["A", 1]));
  ctrl.validProductionControlled();
  await tap(app, "Cancelar");
  await tap(app, "OK");
  await vi.waitFor(() => expect(app.screens.current?.state.name).toBe("calderine.authmanager"));
});
