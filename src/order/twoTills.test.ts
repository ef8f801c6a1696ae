import { beforeEach, expect, test } from "vitest";
import { answer, offered, type PhonePayment } from "../../sandbox/backOffice/phone";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { signedIn } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";
import { World } from "../../sandbox/world";
import type { CartCtrl } from "../cart/CartCtrl";
import type { PaymentLinkCtrl } from "../tender/link/PaymentLinkCtrl";
import { linkPayment, loadableStatuses } from "./linkRules";
import type { Order } from "./Order";

/** Opens a till with order 501 in its cart. */
async function openTill(terminalNumber: number, world = new World()) {
  const { app } = await signedIn(world);
  const { config } = app.configService;
  config.terminalNumber = terminalNumber;
  config.business.paymentlink_service_provider = "PAGAR_ME";
  await app.paymentProcessor.initialize();
  app.cartService.loadCart(await app.orderService.get("0012", "501"));
  await app.screens.go("calderine.cart");
  await settled();
  const ctrl = <Ctrl>() => app.screens.current?.ctrl as Ctrl;
  const pay = async () => {
    void ctrl<CartCtrl>().payOrder();
    await settled();
  };
  /** Sends the order's customer a payment link, and writes it into the order. */
  const sendLink = async () => {
    const { cart } = app.cartService;
    cart.paymentLinkSettings.messageReceiverCustomer = { phoneNumber: "11987654321" };
    app.paymentService.initPayment("PAYMENT_LINK", cart.totalValue);
    await app.screens.go("calderine.paymentlink");
    await world.clock.advance(6000);
    void ctrl<PaymentLinkCtrl>().createOrder();
    await tap(app, "OK");
    return `${popupOf(app).request.message}`;
  };
  return { app, pay, screen: () => app.screens.current?.state.name, sendLink, world };
}

let one: Awaited<ReturnType<typeof openTill>>;
let two: typeof one;
beforeEach(async () => {
  one = await openTill(7);
  two = await openTill(8, one.world.beside());
  one.world.backOffice.data.phone.isInHand = true;
});

const CHANGED = "O pedido 501 foi pago ou alterado nesse meio-tempo. Consulte-o de novo em uma nova venda.";
const order = () => one.world.backOffice.data.orders.find(({ orderNumber }) => orderNumber === "501");
const link = () =>
  offered(one.world.backOffice, linkPayment(order() as Order)?.paymentAuthorizationNSU) as PhonePayment;

/** Till one merges order 501 with these. */
async function mergeWith(...others: string[]): Promise<void> {
  const { cartService, orderService } = one.app;
  if (!others.length) return;
  const all = await Promise.all(["501", ...others].map((number) => orderService.get("0012", number)));
  const { mergedOrders, order } = await orderService.merge(all, undefined);
  cartService.loadCart(order, mergedOrders);
}

const eachWay = test.each([
  ["an order", []],
  ["an order that was merged with others", ["502"]],
]);

eachWay("%s is not paid again once a link of another till has paid it", async (_what, others) => {
  await mergeWith(...others);
  expect(await two.sendLink()).toBe("Pedido '501' atualizado");
  answer(one.world.backOffice, link(), "paid");
  await one.pay();
  expect([`${popupOf(one.app).request.message}`, one.screen()]).toEqual([CHANGED, "calderine.cart"]);
  expect(order()?.status).toBe("READY_TO_PACK");
});

test("a link that another till has sent is closed before its order is paid here", async () => {
  await two.sendLink();
  for (const button of ["Cancelar", "OK"]) {
    await one.pay();
    const question = "O link de pagamento será cancelado, deseja continuar?";
    expect([`${popupOf(one.app).request.message}`, link().state]).toEqual([question, "open"]);
    await tap(one.app, button);
  }
  await expect.poll(one.screen).toBe("calderine.paymentmethods");
  expect([link().state, order()?.status]).toEqual(["closed", "CHECKOUT"]);
});

eachWay("of two tills that send a link for %s, the first has it", async (_what, others) => {
  await mergeWith(...others);
  await one.pay();
  await two.sendLink();
  const sent = structuredClone(order());
  expect(await one.sendLink()).toBe(CHANGED);
  await tap(one.app, "OK");
  one.app.events.emit("IdleTimeout");
  await settled();
  expect([order(), link().state]).toEqual([sent, "open"]);
});

test("an order whose link could not be sent can be paid at any till", async () => {
  const { app, world } = one;
  app.configService.config.business.payment_link_screen_mode = "AUTOMATIC_ORDER_CREATION";
  await disturb(world, { path: "/v1/messaging/whatsapp", status: 503 });
  app.cartService.cart.paymentLinkSettings.messageReceiverCustomer = { phoneNumber: "11987654321" };
  app.paymentService.initPayment("PAYMENT_LINK", app.cartService.cart.totalValue);
  await app.screens.go("calderine.paymentlink");
  await world.clock.advance(10_000);
  await tap(app, "OK");
  expect(loadableStatuses(two.app, order() as Order)).toContain(order()?.status);
  await two.pay();
  await expect.poll(two.screen).toBe("calderine.paymentmethods");
});
