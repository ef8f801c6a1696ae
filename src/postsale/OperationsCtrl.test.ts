import { expect, test, vi } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { product, signedIn } from "../../sandbox/sale";
import type { Business } from "../foundation/Business";
import type { AuthoriserDialogue } from "../shell/AuthoriserDialogue";
import type { Window } from "../shell/Popups";
import type { OperationsCtrl } from "./OperationsCtrl";

const customer = { documentType: "CPF", document: "52998224725", name: "Cliente Exemplo" };

/** Opens the menu of a store that has these operations, with a product in the cart. */
async function open(operations: string, business: Partial<Business> = {}) {
  const world = await signedIn();
  const { app } = world;
  Object.assign(app.configService.config.business, { operations, ...business });
  app.configService.updateAppSettings();
  app.cartService.addItem(product());
  await app.screens.go("calderine.operations");
  const ctrl = app.screens.current?.ctrl as OperationsCtrl;
  const next = vi.spyOn(app.utilService, "navigateForward").mockResolvedValue();
  /** Chooses an operation, and answers the question whether the sale in the cart ends. */
  const choose = async (text: string, answer?: "Sim" | "Não") => {
    const operation = ctrl.operations.find((each) => each.text === text);
    if (operation) void ctrl.choose(operation);
    await settled();
    if (answer) await tap(app, answer);
  };
  return { app, choose, ctrl, lines: () => app.cartService.cart.fiscalItems.length, next };
}

test.each<[string, Partial<Business>, string[]]>([
  ["RETURN;EXCHANGE_V2", {}, ["Troca", "Devolução"]],
  ["EXCHANGE;EXCHANGE_V1;EXCHANGE_V2;EXCHANGE_V3", {}, ["Troca", "Troca", "Troca"]],
  ["RFID_DEACTIVATION;DETACHED_CHANGE_RFID_TAG;return; DONATION", {}, ["Doação"]],
  [
    "RFID_DEACTIVATION;DETACHED_CHANGE_RFID_TAG",
    { enables_rfid_reading: true },
    ["Ativação Avulsa - RFID", "Desativação Avulsa - RFID", "Desativação de Alarmes"],
  ],
])("of %s with %o the menu offers %j", async (operations, business, expected) => {
  const { ctrl } = await open(operations, business);
  expect(ctrl.operations.map(({ text }) => text)).toEqual(expected);
});

test("what is for a customer waits for him, and opens with the operator's record", async () => {
  const { app, choose, ctrl, lines, next } = await open("RETURN;EXCHANGE_V2");
  expect(ctrl.operations.map((each) => ctrl.isDisabled(each))).toEqual([false, true]);
  app.cartService.changeCustomer(customer);
  expect(ctrl.operations.map((each) => ctrl.isDisabled(each))).toEqual([false, false]);
  await choose("Devolução", "Sim");
  const authorizer = app.userService.currentUser;
  expect(next).toHaveBeenCalledWith("calderine.transactionsearch", { op: "RETURN", authorizer });
  expect(lines()).toBe(1);
});

test("a sale with products ends only when the operator agrees; without them, or for a receipt, nobody asks", async () => {
  const { app, choose, lines, next } = await open("BILLING_PAYMENT;RETURN;REPRINT");
  app.cartService.changeCustomer(customer);
  for (const text of ["Pagamentos", "Devolução"]) {
    await choose(text);
    expect(popupOf(app).request.message).toBe("Deseja encerrar a venda atual?");
    await tap(app, "Não");
  }
  expect([lines(), next.mock.calls]).toEqual([1, []]);
  await choose("Reimpressão de Cupom");
  app.cartService.removeAllItems();
  await choose("Pagamentos");
  expect(next.mock.calls.map(([screen]) => screen)).toEqual([
    "calderine.reprintsearch",
    "calderine.billingpaymentmenu",
  ]);
});

test("the sale keeps its products until a supervisor has allowed what needs it empty; who buys stays", async () => {
  const { app, choose, lines, next } = await open("EXCHANGE_V2");
  app.cartService.changeCustomer(customer);
  app.cartService.updateFreightValue(25.9);
  const window = () => (app.popups.layers as Window[])[0]?.ctrl as AuthoriserDialogue;
  await choose("Troca", "Sim");
  window().cancel();
  await settled();
  expect([lines(), next.mock.calls]).toEqual([1, []]);

  await choose("Troca", "Sim");
  Object.assign(window().form, { username: "supervisor", password: "1234" });
  await window().authorise();
  await settled();
  expect(next).toHaveBeenCalledWith("calderine.exchangetransactioncustomerIdentification", {
    authorizer: "supervisor",
  });
  expect([lines(), app.cartService.cart.totalValue, app.cartService.cart.customer]).toEqual([0, 0, customer]);
});

test("an order leaves with what it has paid, which would pay for what comes next", async () => {
  const { app, choose } = await open("BILLING_PAYMENT");
  const { cartService, paymentService } = app;
  const paid = { paymentCodeMethod: "CREDIT", paymentState: "CONFIRMED", paymentValue: 10 } as const;
  cartService.loadCart({
    ...{ orderNumber: "508", status: "CHECKOUT", customer },
    ...{ fiscalItems: [product()], orderPayments: [paid] },
  });
  paymentService.takeInConfirmedPayments();
  expect(paymentService.totalPayments).toBe(10);
  await choose("Pagamentos", "Sim");
  paymentService.takeInConfirmedPayments();
  expect([paymentService.totalPayments, cartService.cart.orderRetrieved]).toEqual([0, false]);
  expect(cartService.cart.customer).toEqual(customer);
});

test("a gift card in the sale ends with it, once the operator agrees", async () => {
  const { app, choose, next } = await open("EXCHANGE_V3");
  const { cartService } = app;
  cartService.initCart();
  cartService.addServiceItem({ operationType: "GIFT_CARD_RELOAD", documentNumber: "1", value: 50 });
  await choose("Troca", "Não");
  expect([cartService.cart.totalValue, next.mock.calls]).toEqual([50, []]);
  await choose("Troca", "Sim");
  expect([cartService.cart.totalValue, next.mock.calls.length]).toEqual([0, 1]);
});
