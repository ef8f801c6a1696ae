import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { product, signedIn } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import type { prescriptionsCtrl } from "./prescriptionsCtrl";

/** Opens the screen. The cart has this many packs of the medicine on the stand-in's prescriptions. */
async function open(quantitySold: number) {
  const world = await signedIn();
  const { app } = world;
  const { items } = await app.productService.search({ code: "3003" });
  app.cartService.addItem(product({ ...items[0], quantitySold }));
  await app.screens.go("calderine.prescriptions");
  const ctrl = app.screens.current?.ctrl as prescriptionsCtrl;
  const search = async (code: string) => {
    ctrl.code = code;
    void ctrl.searchPrescription();
    await settled();
  };
  return { world, app, cart: app.cartService.cart, ctrl, search };
}

test.each([
  [1, [true, false]],
  [3, [true, true]],
])("of a medicine the cart holds %d: what is prescribed is there or not", async (quantity, valid) => {
  const { cart, ctrl, search } = await open(quantity);
  await search("8001");
  await search("8002");
  expect(cart.prescriptions?.map(({ isValid }) => isValid)).toEqual(valid);
  ctrl.removePrescription(ctrl.prescriptions[0]);
  expect(cart.prescriptions).toMatchObject([{ code: "8002", isValid: valid[1] }]);
  expect(ctrl.code).toBe("");
});

test("a prescription counts once, however its code was typed", async () => {
  const { world, app, ctrl, search } = await open(1);
  await search("8001");
  await search("8001");
  expect(popupOf(app).request.message).toBe("A receita já foi inserida.");
  await tap(app, "Ok");
  expect(ctrl.code).toBe("");
  const path = "/v1/prescription/search";
  expect(await callsTo(world, path)).toHaveLength(1);

  await disturb(world, { path, status: 200, body: { result: [{ code: "8001" }] } });
  await search("08001");
  expect(popupOf(app).request.message).toBe("A receita já foi inserida.");
  expect(ctrl.prescriptions).toHaveLength(1);
});

test.each([
  [{ status: 200, body: { result: [] } }, "Receita não encontrada."],
  [{ status: 409, body: { message: "Esta receita já foi atendida." } }, "Esta receita já foi atendida."],
  [{ status: 500 }, "Não foi possível consultar a receita."],
] as const)("nothing is added when the answer is %o", async (fault, message) => {
  const { world, app, cart, ctrl, search } = await open(1);
  await disturb(world, { path: "/v1/prescription/search", ...fault });
  await search("8001");
  expect(popupOf(app).request.message).toBe(message);
  expect([cart.prescriptions, ctrl.code]).toEqual([[], "8001"]);
});
