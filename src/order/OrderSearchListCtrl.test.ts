import { expect, test } from "vitest";
import { offered, type PhonePayment, answer as pay } from "../../sandbox/backOffice/phone";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { product, signedIn } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import type { Business } from "../foundation/Business";
import type { OrderSearchListCtrl } from "./OrderSearchListCtrl";

const all = { order_search_screen_operations: "DETAIL_ORDER;CANCEL_ORDER;LOAD_ORDER" };
const pagarMe = { ...all, paymentlink_service_provider: "PAGAR_ME" };

async function open(business: Partial<Business> = {}, orderCustomerDocument = "NONE") {
  const world = await signedIn();
  const { app } = world;
  Object.assign(app.configService.config.business, business);
  await app.screens.go("calderine.order-search-list", { orderCustomerDocument });
  await settled();
  const ctrl = app.screens.current?.ctrl as OrderSearchListCtrl;
  const order = (number: string) => ctrl.orders.filter(({ orderNumber }) => orderNumber === number)[0];
  const answer = async (...buttons: string[]) => {
    for (const button of buttons) {
      await settled();
      await tap(app, button);
    }
    await settled();
  };
  return {
    world,
    app,
    ctrl,
    order,
    answer,
    numbers: () => ctrl.orders.map(({ orderNumber }) => orderNumber),
  };
}

test.each<
  [what: string, business: Partial<Business>, document: string, status: "" | "CANCELED", found: string[]]
>([
  ["of one customer", {}, "98765432100", "", ["507", "516", "525"]],
  ["in a state", {}, "NONE", "CANCELED", ["522", "523"]],
  [
    "in the states that the store wants to see",
    { order_status_filter: ["NEW", "PAID"] },
    "NONE",
    "",
    ["525", "527"],
  ],
  ["in another one all the same", { order_status_filter: ["NEW"] }, "NONE", "CANCELED", ["522", "523"]],
])("orders %s are listed", async (_what, business, document, status, found) => {
  const { ctrl, numbers } = await open(business, document);
  await ctrl.searchOrder(status);
  expect(numbers()).toEqual(found);
});

test("orders that can't be fetched leave the list and its state as they were", async () => {
  const { answer, ctrl, numbers, world } = await open({}, "98765432100");
  await disturb(world, { path: "/v1/orders/list", status: 500 });
  void ctrl.searchOrder("CANCELED");
  await answer("OK");
  expect(numbers()).toEqual(["507", "516", "525"]);
  expect(ctrl.status).toBe("");
});

test.each<[business: Partial<Business>, number: string, offers: string]>([
  [{}, "501", "detail"],
  [{}, "518", "cancel detail"],
  [all, "501", "detail Resgatar"],
  [all, "514", "detail Separar"],
  [all, "518", "cancel detail"],
  [all, "522", "detail"],
  [{ ...all, unloadable_origin_systems: "OMS=Não" }, "530", "detail"],
  [pagarMe, "518", "cancel detail Resgatar resend"],
  [pagarMe, "520", "detail Resgatar"],
])("with %o order %s offers %s", async (business, number, offers) => {
  const { ctrl, order } = await open(business);
  const found = order(number);
  const offered = [
    ctrl.mayCancelOrder(found) && "cancel",
    ctrl.mayDetailOrder() && "detail",
    ctrl.mayLoadOrder(found) && ctrl.loadOrderLabel(found),
    ctrl.mayResendPaymentLink(found) && "resend",
  ];
  expect(offered.filter(Boolean).join(" ")).toBe(offers);
});

test("an order whose link has an unknown state is not shown; an origin has a short name", async () => {
  const names = [{ id: "LOJA_VIRTUAL", name: "Loja virtual da marca" }];
  const { ctrl, order } = await open({ ...pagarMe, origin_system_name_map: names });
  expect(order("521")).toBeUndefined();
  expect([ctrl.getCropedOrderOrigin(order("501")), ctrl.getCropedOrderOrigin(order("530"))]).toEqual([
    "Loja virtual",
    undefined,
  ]);
});

test("a cancelled order's customer can't pay any more", async () => {
  const { answer, app, ctrl, order, world } = await open();
  for (let taps = 0; taps < 2; taps++) void ctrl.requestCancel(order("518"));
  await answer("OK");
  expect(app.popups.layers).toHaveLength(1);
  expect(`${popupOf(app).request.message}`).toBe("Cancelamento solicitado para Pedido '518'");
  const [entered] = world.backOffice.data.orders.filter(({ orderNumber }) => orderNumber === "518");
  expect([entered?.status, order("518").status, offered(world.backOffice, "9018")?.state]).toEqual([
    "CANCELED",
    "CANCEL_REQUESTED",
    "closed",
  ]);
});

test.each([
  ["by its link", undefined],
  ["at another till", "DELIVERED"],
] as const)("an order that was paid %s since it was listed is not cancelled", async (_what, status) => {
  const { answer, app, ctrl, order, world } = await open();
  const found = order("518");
  const [entered] = world.backOffice.data.orders.filter(({ orderNumber }) => orderNumber === "518");
  const before = { ...structuredClone(entered), status: status ?? "PAYMENT" };
  // The order doesn't know of the payment yet.
  if (!status) pay(world.backOffice, offered(world.backOffice, "9018") as PhonePayment, "paid");
  Object.assign(entered, before);
  void ctrl.requestCancel(found);
  await answer("OK");
  expect(`${popupOf(app).request.message}`).toContain("O pedido 518 foi pago ou alterado");
  expect([entered, found.status]).toEqual([before, "PAYMENT"]);
});

test.each(["checkout", "disable-checkout"])(
  "an order is cancelled, though the provider doesn't know its link (%s)",
  async (call) => {
    const { answer, app, ctrl, order, world } = await open();
    await disturb(world, { path: `/v1/paymentlink/${call}`, status: 404, times: 9 });
    void ctrl.requestCancel(order("518"));
    await answer("OK");
    expect(`${popupOf(app).request.message}`).toBe("Cancelamento solicitado para Pedido '518'");
  },
);

test("an order whose link was closed, but that could not be merged, comes into the sale at the next tap", async () => {
  const business = { ...pagarMe, order_with_delivery_of_merged_items_allowed: true };
  const { answer, app, ctrl, order, world } = await open(business);
  await disturb(world, { path: "/v1/orders/merge", status: 409 });
  void ctrl.loadOrder(order("518"));
  await answer("OK", "OK", "OK");
  void ctrl.loadOrder(order("518"));
  await answer("OK");
  expect(app.cartService.cart.fiscalItems.map(({ productCode }) => productCode)).toEqual(["1002"]);
});

test("an order's details close, however often they were asked for", async () => {
  const { app, ctrl, order } = await open();
  for (let taps = 0; taps < 2; taps++) ctrl.showFurtherInfo(order("518"));
  ctrl.closeModal();
  expect(app.popups.layers).toEqual([]);
});

test("where a link names no phone, it goes to the one that is known of its customer", async () => {
  const { app, ctrl, order } = await open(pagarMe);
  const found = order("518");
  Object.assign(found.orderPayments?.[0].customer ?? {}, { phoneNumber: "" });
  Object.assign(found.customer ?? {}, { address: { phone: "(11) 98765-4321" } });
  void ctrl.resendPaymentLink(found);
  await settled();
  expect(popupOf(app).request.ctrl).toMatchObject({ phone: "11987654321" });
});

test("a link that has expired is not sent again: the operator reads how to make another", async () => {
  const { answer, app, ctrl, order, world } = await open(pagarMe);
  (offered(world.backOffice, "9018") as PhonePayment).state = "closed";
  void ctrl.resendPaymentLink(order("518"));
  await answer("Confirmar");
  expect(`${popupOf(app).request.message}`).toContain("Recriar link Pagamento");
  expect(await callsTo(world, "/messaging/whatsapp")).toEqual([]);
});

test("a link goes out again, to the phone that the customer names", async () => {
  const { answer, app, ctrl, order, world } = await open(pagarMe);
  const found = order("518");
  Object.assign(found.orderPayments?.[0].customer ?? {}, { phoneNumber: "+55 11 98765-4321" });
  void ctrl.resendPaymentLink(found);
  await settled();
  const form = popupOf(app).request.ctrl as { phone: string };
  expect(form.phone).toBe("11987654321");
  form.phone = "123";
  await answer("Confirmar");
  expect(`${popupOf(app).request.message}`).toBe("Telefone inválido");
  await answer("OK");
  form.phone = "11912345678";
  await answer("Confirmar");
  expect(app.busy.text).toBe("Mensagem enviada com sucesso");
  await world.clock.advance(2000);
  expect(app.busy.text).toBeUndefined();
  const [{ body }] = await callsTo(world, "/messaging/whatsapp");
  expect(body).toMatchObject({
    to: "5511912345678",
    contents: [{ text: expect.stringContaining("/phone/9018") }],
  });
});

test.each([
  ["501", 0, 1],
  ["507", 2, undefined],
])(
  "of order %s, %i lines come into the sale; the others wait to be scanned",
  async (number, lines, checked) => {
    const { answer, app, ctrl, order } = await open({ ...all, scan_order_sold_in_store_items: true });
    const { cart } = app.cartService;
    app.cartService.addServiceItem({ operationType: "MOBILE_RECHARGE", value: 15 });
    void ctrl.loadOrder(order(number));
    await answer("OK");
    expect([cart.orderNumber, cart.fiscalItems.length, cart.serviceItems]).toEqual([number, lines, []]);
    expect(cart.orderChecking?.orders.length).toBe(checked);
  },
);

test("a price that was lowered stays when an order joins the sale", async () => {
  const { answer, app, ctrl, order } = await open({ ...all, scan_order_sold_in_store_items: true });
  const { cartService } = app;
  cartService.addItem(product({ productCode: "1003", unitValue: 100 }));
  cartService.updateItemPrice(cartService.cart.fiscalItems[0], 70, "1=Avaria", "supervisor", {});
  void ctrl.loadOrder(order("501"));
  await answer("OK");
  expect(cartService.cart).toMatchObject({ orderRetrieved: true, totalValue: 70 });
});
