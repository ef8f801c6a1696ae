import { expect, test } from "vitest";
import { balanceOf } from "../../../sandbox/backOffice/payments";
import { settled } from "../../../sandbox/devices/handClock";
import { openMenu, reopenMenu } from "../../../sandbox/menu";
import { popupOf, tap } from "../../../sandbox/operator";
import { product } from "../../../sandbox/sale";
import { callsTo, disturb } from "../../../sandbox/steer";
import { TICK } from "../../../sandbox/till";
import { saleToClose } from "../../fiscal/closing/sale";
import type { PaymentMethodsCtrl } from "../PaymentMethodsCtrl";

const member = { documentType: "CPF", document: "52998224725", name: "Cliente Exemplo" };

/**
 * Opens the menu of a sale of this amount. The customer has thirty reais of cashback, which only payments by `method` spend.
 */
async function open(unitValue = 200, method = "CREDIT") {
  const methods = {
    available_payment_methods: [method, "DEBIT"],
    payment_methods_with_cashback: [method],
  };
  const world = await openMenu(methods, product({ unitValue }));
  const { app, cart } = world;
  cart.customer = member;
  const { backOffice } = world.world;
  const [account] = backOffice.data.cashback;
  if (!account) throw new Error("Nobody has any cashback");
  const menu = () => app.screens.current?.ctrl as PaymentMethodsCtrl;
  await reopenMenu(world);
  return {
    ...world,
    account,
    balance: () => balanceOf(account),
    reopen: () => reopenMenu(world),
    choose: async (id: string, value = menu().paymentValue) => {
      menu().changeValue(value);
      const method = menu().activeMethods.find((each) => each.id === id);
      if (method) void menu().choose(method);
      await settled();
    },
    ask: () => `${popupOf(app).request.message}`,
    inHand: () => app.paymentService.currentPayment?.paymentValue,
  };
}

test("the payment that settles the sale takes the customer's cashback, and gives it back with itself", async () => {
  const { balance, cart, choose, inHand, menu, reopen, world } = await open();
  expect([menu.hasPaymentMethodWithCashbackEnabled(), balance()]).toEqual([true, 30]);
  for (let time = 0; time < 2; time++) {
    await choose("CREDIT");
    expect([inHand(), cart.totalValue, balance()]).toEqual([170, 170, 0]);
    await reopen();
    expect([inHand(), cart.totalValue, balance(), cart.discounts]).toEqual([undefined, 200, 30, []]);
  }
  const [{ body }] = (await callsTo(world, "/v1/cashback")).filter(({ method }) => method === "POST");
  expect(body).toEqual({
    cashbackAuthorization: {
      saleId: `20270310${cart.nsu}712`,
      baseValue: 200,
      cashbackAmount: 30,
      companyNumber: 1,
      storeNumber: "0012",
    },
    customer: { name: "Cliente Exemplo", document: { type: "CPF", value: "52998224725" } },
  });
});

test.each(["CHECK", "INSTALLMENT_PLAN"])("%s pays what the cashback leaves", async (method) => {
  const { cart, choose, inHand } = await open(200, method);
  cart.customer = { ...member, avaliableCredit: 180 };
  await choose(method);
  expect(inHand()).toBe(170);
});

test.each([
  ["given up", false, 30],
  ["paid", true, 0],
])(
  "a new sale finds the customer's balance as the last one left it, which was %s",
  async (_how, isPaid, left) => {
    const { app, balance, choose } = await open();
    await choose("CREDIT");
    if (isPaid) {
      app.paymentService.receive({ type: "SaleGenericPayment", paymentValue: 170 });
      await app.closingService.close("sale", saleToClose(app));
    }
    app.cartService.initCart();
    await settled();
    expect(balance()).toBe(left);
  },
);

test("a use of which the back office tells nothing can be given back, too", async () => {
  const { cart, choose, world } = await open();
  await disturb(world, { path: "/v1/cashback", status: 200, body: { saleId: null, customer: null } });
  await choose("CREDIT");
  const saleId = `20270310${cart.nsu}712`;
  expect(cart.usedCashback).toMatchObject({ saleId, value: 30, customer: { name: "Cliente Exemplo" } });
});

test("a use that is granted in part lowers the sale by that part", async () => {
  const { cart, choose, inHand, world } = await open();
  await disturb(world, { path: "/v1/cashback", status: 200, body: { value: "20.00" } });
  await choose("CREDIT");
  expect([cart.totalValue, cart.usedCashback?.value, inHand()]).toEqual([180, 20, 180]);
});

test("the first part of a payment lowers the sale, the last one uses the balance", async () => {
  const { app, balance, cart, choose, inHand, reopen } = await open();
  await choose("CREDIT", 100);
  expect([inHand(), cart.totalValue, balance()]).toEqual([100, 170, 30]);
  app.paymentService.receive({ type: "SaleGenericPayment", paymentCodeMethod: "CREDIT", paymentValue: 100 });
  for (let time = 0; time < 2; time++) {
    await reopen();
    expect([cart.totalValue, balance()]).toEqual([170, 30]);
    await choose("CREDIT");
    expect([inHand(), balance()]).toEqual([70, 0]);
  }
  await app.paymentService.cancel(false);
  expect([cart.totalValue, balance()]).toEqual([200, 30]);
});

test("a sale that the balance covers is paid", async () => {
  const { app, account, balance, cart, choose, reopen } = await open();
  account.balance = 500;
  await reopen();
  await choose("CREDIT");
  await expect.poll(() => app.screens.current?.state.name).toBe("calderine.paymentresult");
  expect([cart.totalValue, cart.usedCashback?.value, balance()]).toEqual([0, 200, 300]);
});

test.each([
  ["DEBIT", 165],
  ["CREDIT", 150],
])(
  "only the engine's discount for %s lets the payment settle the sale: the balance is used",
  async (id, value) => {
    const { app, balance, choose, inHand, reopen } = await open();
    app.configService.config.business.payment_methods_with_cashback = ["CREDIT", "DEBIT"];
    app.fields.promotionEngine = true;
    await reopen();
    await choose(id, value);
    expect([inHand(), balance()]).toEqual([value, 30]);
    app.paymentService.receive({ type: "SaleGenericPayment", paymentCodeMethod: id, paymentValue: value });
    await app.utilService.navigateAfterReceivedPayment();
    await expect.poll(() => app.screens.current?.state.name).toBe("calderine.paymentresult");
    expect(balance()).toBe(0);
  },
);

test("a use that is refused: without the discount the payment goes on, else nothing has happened", async () => {
  const { app, ask, balance, cart, choose, inHand, world } = await open();
  const refusal = { path: "/v1/cashback", status: 500 as const };
  for (const [answer, total, payment] of [
    ["Cancelar", 200, undefined],
    ["OK", 200, 200],
  ] as const) {
    await disturb(world, refusal);
    await choose("CREDIT");
    expect(ask()).toContain("deseja finalizar a venda sem o desconto cashback?");
    await tap(app, answer);
    expect([cart.totalValue, inHand(), balance(), cart.discounts]).toEqual([total, payment, 30, []]);
  }
});

test("a use that is refused after the first part was paid: without the discount the sale costs more again", async () => {
  const { app, balance, cart, choose, inHand, reopen, world } = await open();
  await choose("CREDIT", 100);
  app.paymentService.receive({ type: "SaleGenericPayment", paymentCodeMethod: "CREDIT", paymentValue: 100 });
  await reopen();
  await disturb(world, { path: "/v1/cashback", status: 500 });
  await choose("CREDIT");
  await tap(app, "OK");
  expect([cart.totalValue, inHand(), balance()]).toEqual([200, 70, 30]);
});

test.each([
  ["OK", 200],
  ["Cancelar", undefined],
])("another method redeems nothing: %s", async (answer, payment) => {
  const { app, ask, choose, inHand } = await open();
  await choose("DEBIT");
  expect(ask()).toBe("Forma não aceita para resgatar cashback");
  await tap(app, answer);
  expect(inHand()).toBe(payment);
});

test("once the sale has spent cashback, another method asks for all payments back", async () => {
  const { app, ask, cart, choose, reopen } = await open();
  await choose("CREDIT", 100);
  app.paymentService.receive({ type: "SaleGenericPayment", paymentCodeMethod: "CREDIT", paymentValue: 100 });
  await reopen();
  await choose("DEBIT");
  expect(ask()).toContain("todos os pagamentos serão desfeitos");
  await tap(app, "OK");
  await tap(app, "OK");
  expect([cart.totalValue, cart.salePayments.length]).toEqual([200, 0]);
  expect(app.screens.current?.state.name).toBe("calderine.cart");
});

test.each([
  ["DEBIT", "DEBIT"],
  ["CREDIT_WITH_INSTALMENTS", "CREDIT"],
])("after a payment by %s the customer's cashback stays his", async (method, paymentCodeMethod) => {
  const { app, ask, balance, choose, inHand, reopen } = await open();
  app.paymentService.initPayment(method, 50);
  app.paymentService.receive({ type: "SaleTEFPayment", paymentCodeMethod, paymentValue: 50 });
  await reopen();
  await choose("CREDIT");
  expect(ask()).toContain("deseja continuar e não usar o Cashback?");
  await tap(app, "OK");
  expect([inHand(), balance()]).toEqual([150, 30]);
});

test("what the promotion engine doesn't agree to is not taken off the balance", async () => {
  const { app, balance, cart, choose, inHand, reopen, world } = await open();
  app.fields.promotionEngine = true;
  await choose("CREDIT");
  // Everybody who pays by credit gets a discount of twenty reais.
  expect([inHand(), balance()]).toEqual([150, 0]);
  await reopen();
  await disturb(world, { path: "/v1/promotion", status: 200, body: { discounts: [] } });
  await choose("CREDIT");
  expect([inHand(), balance(), cart.usedCashback]).toEqual([200, 30, undefined]);
});

test("a small sale, or one whose cashback is still on its way back, spends none", async () => {
  const small = await open(99);
  await small.choose("CREDIT");
  expect([small.inHand(), small.balance()]).toEqual([99, 30]);

  const { app, ask, balance, choose, inHand, reopen, world } = await open();
  await app.paymentProcessor.initialize();
  await choose("CREDIT");
  await disturb(world, { path: "/v1/cashback/undo", status: 500, times: 1 });
  await reopen();
  expect(ask()).toBe("Não foi possível fazer o cancelamento o saldo cashback.");
  await tap(app, "OK");
  await choose("CREDIT");
  expect([inHand(), balance()]).toEqual([200, 0]);
  await world.clock.advance(TICK);
  expect(balance()).toBe(30);
  await reopen();
  await choose("CREDIT");
  expect([inHand(), balance()]).toEqual([170, 0]);
});

test("a use that got no answer is undone before the sale uses the balance again", async () => {
  const { app, ask, balance, cart, choose, reopen, world } = await open();
  await app.paymentProcessor.initialize();
  await choose("CREDIT", 100);
  app.paymentService.receive({ type: "SaleGenericPayment", paymentCodeMethod: "CREDIT", paymentValue: 100 });
  await reopen();
  await disturb(world, { path: "/v1/cashback", drop: "answer", times: 5 });
  await disturb(world, { path: "/v1/cashback/undo", status: 503 });
  await choose("CREDIT");
  expect(ask()).toContain("sem o desconto cashback?");
  await tap(app, "Cancelar");
  await choose("CREDIT");
  await world.clock.advance(TICK);
  expect([cart.totalValue, cart.usedCashback?.value, balance()]).toEqual([170, 30, 0]);
});
