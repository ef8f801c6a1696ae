import { expect, test } from "vitest";
import { openCart } from "../../../sandbox/cart";
import { popupOf, tap } from "../../../sandbox/operator";
import { product } from "../../../sandbox/sale";
import { callsTo, disturb } from "../../../sandbox/steer";
import type { AlertList } from "../../shell/AlertService";

async function open() {
  const screen = await openCart({}, product({ unitValue: 100 }));
  const { app, cart, ctrl } = screen;
  cart.customer = { document: "39053344705", documentType: "CPF" };
  const search = async (code: string) => {
    void ctrl.insertCoupon();
    const { input } = popupOf(app).request;
    if (input) input.value = code;
    await tap(app, "Pesquisar");
  };
  return { ...screen, search };
}

test("a coupon takes the place of the one before and is used up by its customer", async () => {
  const { world, cart, ctrl, search } = await open();
  cart.discounts.push({ source: "COUPON", value: 50, indentifierCode: "50" });
  await search("1010");
  expect(cart).toMatchObject({
    totalValue: 90,
    discounts: [{ source: "COUPON", type: "PERCENT", value: 10, indentifierCode: "1010" }],
    customer: { coupon: { couponCode: "1010", value: 10 } },
  });
  expect(ctrl.coupon).toBe("1010");
  const [{ body }] = await callsTo(world, "/v1/discountcoupon/search/");
  expect(body).toMatchObject({
    cpf: "39053344705",
    couponCode: "1010",
    sessionData: { messageId: cart.nsu },
  });
});

test.each([
  ["9999", undefined, "Cupom não encontrado"],
  ["2020", undefined, "Cupom Expirado"],
  ["1010", { status: 500 as const, body: { message: "Cupom já utilizado" } }, "Cupom já utilizado"],
  ["1010", { status: 500 as const }, "Não foi possível consultar o cupom."],
  [
    "1010",
    { status: 200 as const, body: { result: [{ end: "2099-12-31", value: "?" }] } },
    "Cupom não encontrado",
  ],
])("the coupon %s is refused", async (code, fault, message) => {
  const { world, app, cart, search } = await open();
  if (fault) await disturb(world, { path: "/v1/discountcoupon/search", ...fault });
  await search(code);
  expect(popupOf(app).request).toMatchObject({ title: "Erro!", message });
  expect([cart.totalValue, cart.discounts]).toEqual([100, []]);
});

test("who has no name gets no coupon, and without a code nothing is searched", async () => {
  const { app, cart, search } = await open();
  await search("");
  expect(popupOf(app).request.title).toBe("Cupom");
  await tap(app, "Cancelar");
  cart.customer = undefined;
  await expect(search("1010")).rejects.toThrow("No button Pesquisar");
  expect(popupOf(app).request.message).toBe("Favor identificar cliente!");
});

test("coupons of the promotion engine are listed until the last one is removed", async () => {
  const { world, app, cart, ctrl, search } = await open();
  const coupons = [{ barcode: "A<b>" }, { barcode: "B" }];
  await disturb(world, { path: "/v1/discountcoupon/search", status: 200, body: { result: null, coupons } });
  await search("4040");
  expect([cart.coupons, ctrl.coupon]).toEqual([coupons, undefined]);

  ctrl.showCoupons();
  const remove = async () => {
    const { list, onRemove } = popupOf(app).ctrl as AlertList;
    onRemove?.(list[0]);
    await tap(app, "OK");
  };
  await remove();
  expect(popupOf(app).ctrl).toMatchObject({ list: [{ barcode: "B" }] });
  await remove();
  expect([cart.coupons, app.popups.layers]).toEqual([[], []]);
});
