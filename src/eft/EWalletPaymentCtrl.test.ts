import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { chooseFirst, openMenu } from "../../sandbox/menu";
import { popupOf, tap } from "../../sandbox/operator";
import { product } from "../../sandbox/sale";
import { callsTo, disturb, forgetOrders, withoutCodeOf } from "../../sandbox/steer";
import type { Business } from "../foundation/Business";
import type { EWalletPaymentCtrl } from "./EWalletPaymentCtrl";
import type { EWalletSpecificPaymentCtrl } from "./EWalletSpecificPaymentCtrl";

const SECOND = 1000;
type Answer = Omit<Parameters<typeof disturb>[1], "path">;

/** Opens a sale of 100 reais, of which the customer pays `value` with his wallet. */
async function payByWallet(value = 100, business: Partial<Business> = {}, ...answers: Answer[]) {
  const methods = { available_payment_methods: ["QR_QUOR", "CASH"], enables_rfid_reading: true };
  const line = product({ unitValue: 100, epcTag: "E1" });
  const sale = await openMenu({ ...methods, ...business }, line);
  const { app, menu, world } = sale;
  await app.paymentProcessor.initialize();
  forgetOrders(world);
  // The tests don't need the sale to be closed.
  app.closingService.close = () => new Promise(() => {});
  for (const answer of answers) await disturb(world, { path: "/v1/e-wallet/wait-payment", ...answer });
  menu.changeValue(value);
  return chooseFirst<EWalletPaymentCtrl>(sale);
}

test("the wallet that scans the code pays the sale, however long the customer takes", async () => {
  const { app, books, cart, ctrl, screen, world } = await payByWallet();
  const { phone } = world.backOffice.data;
  phone.isInHand = true;
  expect(ctrl.qrImage).toMatch(/^data:image\/svg\+xml;base64,/);
  await world.clock.advance(60 * SECOND);
  expect([cart.salePayments.length, screen()]).toEqual([0, "calderine.e-wallet-payment"]);
  await world.backOffice.fetch(
    new Request(`http://retaguarda/sandbox/phone/${phone.payments[0].id}`, {
      method: "POST",
      body: new URLSearchParams({ state: "paid" }),
    }),
  );
  await world.clock.advance(SECOND);
  expect([...cart.salePayments]).toEqual([
    {
      type: "SaleEWalletPayment",
      paymentSequence: 0,
      paymentCodeMethod: "QR_QUOR",
      paymentValue: 100,
      installments: [],
      paymentId: "1",
      remoteTerminalId: "T7",
      paymentTerminalId: "T7",
      discountValue: 0,
      paymentProvider: { id: "QR_QUOR" },
      transactionId: "TR-1",
      paymentTransactionId: "TR-1",
      paymentState: "CONFIRMED",
      paymentDate: expect.any(String),
      walletName: "QR Quor",
      paymentAuthorizationCode: "654321",
      customerPaymentVoucher: expect.any(String),
    },
  ]);
  // The goods have alarms that must be switched off first.
  await expect.poll(screen).toBe("calderine.rfid-disable-tag");
  await app.paymentProcessor.confirm(cart.nsu);
  expect(books()).toBe("authorise,confirm");
});

test.each<[Answer]>([
  [{ status: 200, body: { paymentState: "IN_PROGRESS" } }],
  [{ status: 200, body: {} }],
  [{ status: 200 }],
  // Each question is sent five times.
  [{ drop: true, times: 25 }],
])("%j is no payment yet, and the next question waits a second", async (nothing) => {
  const { cart, screen, world } = await payByWallet(40, {}, { status: 408 }, { times: 5, ...nothing });
  await world.clock.advance(4 * SECOND);
  expect([cart.salePayments.length, screen()]).toEqual([0, "calderine.e-wallet-payment"]);
  await world.clock.advance(4 * SECOND);
  expect(cart.salePayments).toHaveLength(1);
  await expect.poll(screen).toBe("calderine.paymentmethods");
});

test.each<[value: number, told: string, ...Answer[]]>([
  [60.51, "Pagamento recusado pelo cliente."],
  [60.53, "O QR Code expirou."],
  [60, "O pagamento não foi aceito, realize-o novamente.", { status: 200, body: { paymentState: "ERROR" } }],
])("%d that can't be paid: %s", async (value, told, ...answers) => {
  const { app, books, cart, screen, world } = await payByWallet(value, {}, ...answers);
  // Another way to pay can be chosen even while the order can't be checked.
  cart.currentOrder = { orderNumber: "77", fiscalItems: [] };
  await disturb(world, { path: "/v1/orders/show/1/0012/77", status: 503, times: 9 });
  await world.clock.advance(5 * SECOND);
  expect(`${popupOf(app).request.message}`).toBe(told);
  await tap(app, "OK");
  await expect.poll(screen).toBe("calderine.paymentmethods");
  await world.clock.advance(20 * SECOND);
  expect([cart.salePayments.length, cart.totalValue, books()]).toEqual([0, 100, ""]);
});

test("back while the customer pays: the sale has his money, or he has it back", async () => {
  const outcomes = new Set<string>();
  for (let turns = 0; turns < 12; turns++) {
    const { app, books, cart, ctrl, screen, world } = await payByWallet(60);
    await world.clock.advance(2 * SECOND);
    const paying = world.clock.advance(2 * SECOND);
    for (let turn = 0; turn < turns; turn++) await new Promise((goOn) => setImmediate(goOn));
    ctrl.back();
    await paying;
    await expect.poll(screen).toBe("calderine.paymentmethods");
    await world.clock.advance(20 * SECOND);
    const { length } = cart.salePayments;
    outcomes.add(`${length}: ${books()}`);
    expect(app.paymentService.totalPayments).toBe(60 * length);
  }
  expect([...outcomes].sort()).toEqual(["0: authorise,undo", "1: authorise"]);
});

test("when the next screen can't be loaded, the paid sale goes on from the menu", async () => {
  const { app, screen, world } = await payByWallet();
  withoutCodeOf(world, "RFIDDisableTagsCtrl");
  await world.clock.advance(5 * SECOND);
  await tap(app, "Cancelar");
  expect([screen(), app.paymentService.totalPayments]).toEqual(["calderine.paymentmethods", 100]);
});

test("of several wallets the customer names his, which has a code of its own", async () => {
  const { cart, ctrl, screen, world } = await payByWallet(60, { e_wallet_qr_quor_options: { PIX: "17" } });
  const choice = ctrl as unknown as EWalletSpecificPaymentCtrl;
  expect(choice.wallets?.map(({ name }) => name)).toEqual(["Pix", "Carteira Exemplo"]);
  await choice.selectWallet({ walletId: "pix", name: "Pix" });
  await world.clock.advance(5 * SECOND);
  const [{ body }] = await callsTo(world, "/v1/e-wallet/pay");
  expect(body).toMatchObject({ paymentValue: 60, wallets: [{ walletId: "pix", name: "Pix" }] });
  expect([...cart.salePayments]).toMatchObject([{ subPaymentMethodCode: "17" }]);
  await expect.poll(screen).toBe("calderine.paymentmethods");
});

test("where there is no wallet the operator is told, and chooses again", async () => {
  const { app, screen, world } = await payByWallet(60);
  world.backOffice.data.wallets = [];
  const params = { paymentMethod: { id: "QR_QUOR" }, options: {} };
  await app.screens.go("calderine.e-wallet-specific-payment", params);
  await settled();
  expect(popupOf(app).request.message).toBe("Não existem carteiras digitais para a forma escolhida.");
  await tap(app, "OK");
  await expect.poll(screen).toBe("calderine.paymentmethods");
});
