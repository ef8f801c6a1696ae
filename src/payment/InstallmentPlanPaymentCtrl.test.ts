import { expect, test } from "vitest";
import { allOrNothing } from "../../sandbox/allOrNothing";
import { popupOf, tap } from "../../sandbox/operator";
import { product, signedIn } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import { World } from "../../sandbox/world";
import type { InstallmentPlanPaymentCtrl } from "./InstallmentPlanPaymentCtrl";
import type { PaymentPlan } from "./PaymentPlan";
// These screens are loaded beforehand, because the test's clock doesn't wait until they are.
import "../fiscal/PaymentresultCtrl";
import "./InstallmentPlanPaymentCtrl";
import "./PaymentMethodsCtrl";

const SECOND = 1000;
const AUTH = "/v1/installment-plan/auth";
const instalments = [1, 0].map((number) => ({
  number,
  dueDate: `2027-0${number + 4}-10`,
  instalmentValue: 150,
}));
const plan: PaymentPlan = { code: 5, totalValue: 300, downPaymentValue: 0, instalments };

/** Opens a sale whose customer pays with the store's own credit. */
async function open({ app, backOffice }: World, value: number, terms: Partial<PaymentPlan> = {}) {
  app.cartService.addItem(product({ unitValue: value }));
  app.cartService.changeCustomer(backOffice.data.customers[0]);
  app.paymentService.start("INSTALLMENT_PLAN", value);
  Object.assign(app.paymentService.currentPayment ?? {}, { plan: { ...plan, totalValue: value, ...terms } });
  await app.screens.go("calderine.installment-plan-payment");
}

async function askForCredit(
  value = 300,
  terms?: Partial<PaymentPlan>,
  ...faults: Parameters<typeof disturb>[1][]
) {
  const world = new World();
  await world.app.paymentProcessor.initialize();
  const { app, backOffice, clock } = await signedIn(world);
  for (const fault of faults) await disturb(world, fault);
  app.closingService.close = () => new Promise(() => {});
  await open(world, value, terms);
  await clock.advance(0);
  return {
    world,
    app,
    clock,
    cart: app.cartService.cart,
    ctrl: app.screens.current?.ctrl as InstallmentPlanPaymentCtrl,
    screen: () => app.screens.current?.state.name,
    books: () => backOffice.data.books.entries.map(({ value, state }) => `${value} ${state}`),
  };
}

test("a credit that is looked into is asked for again until it is granted, and is then in the sale", async () => {
  const terms = { discount: 20, charges: 10, externalCode: "E5", paymentCodeEvent: 9 };
  const { app, cart, clock, ctrl, screen, world } = await askForCredit(300.53, terms);
  const messages = [ctrl.message];
  for (let second = 0; second < 10; second += 5) {
    await clock.advance(5 * SECOND);
    messages.push(ctrl.message);
  }
  const looking = "Crédito em Análise, aguarde...";
  expect(messages).toEqual([looking, looking, "Crédito Autorizado"]);
  const asked = (await callsTo(world, AUTH)).map(({ body }) => body as { retryKey: string });
  expect(asked.map(({ retryKey }) => retryKey)).toEqual([null, "1", "1"]);
  expect(asked[0]).toMatchObject({
    transactionKey: { companyNumber: 1, storeNumber: "0012", terminal: 7, nsu: cart.nsu },
    customer: { document: "52998224725" },
    operatorCode: "1001",
    fiscalItems: [{ productCode: "1001" }],
    totalValue: 300.53,
    downPaymentValue: 0,
    chargeValue: 10,
    installments: instalments,
  });

  const instalment = { installmentValue: 150, installmentsNumber: 2 };
  expect([...cart.salePayments]).toEqual([
    {
      type: "SaleInstallmentPlanPayment",
      paymentCodeMethod: "INSTALLMENT_PLAN",
      paymentSequence: 0,
      paymentValue: 280.53,
      paymentCodePlan: 5,
      paymentCodeEvent: 9,
      paymentPlanExternalCode: "E5",
      rates: expect.any(Array),
      chargeValue: 10,
      iofValue: 0.38,
      downPaymentValue: 0,
      contractType: "CDC",
      contractNumber: "1",
      paymentDate: "2027-03-10T14:00:10-03:00",
      numberOfInstallments: 2,
      dateTofirstInstalment: "2027-04-10",
      installments: [
        { ...instalment, paymentSequence: 1, instalmentDateExpiration: "2027-05-10" },
        { ...instalment, paymentSequence: 0, instalmentDateExpiration: "2027-04-10" },
      ],
    },
  ]);
  expect([cart.additionalCharge, app.paymentService.totalPayments]).toEqual([10, 280.53]);
  await ctrl.back();
  expect(screen()).toBe("calderine.installment-plan-payment");
  await clock.advance(3 * SECOND);
  await expect.poll(screen).toBe("calderine.paymentresult");
});

test("a credit that is looked into is still granted after some seconds without a connection", async () => {
  const { cart, clock, world } = await askForCredit(300.53);
  await disturb(world, { path: AUTH, drop: true, times: 5 });
  await clock.advance(15 * SECOND);
  expect(cart.salePayments).toHaveLength(1);
});

test("a credit whose terms are not told is in the sale, too", async () => {
  const body = { paymentStatus: "AUTHORIZED", chargeValue: null, rates: null, installments: null };
  const { cart } = await askForCredit(300, {}, { path: AUTH, status: 200, body });
  expect(cart.salePayments).toMatchObject([{ paymentValue: 300, iofValue: 0 }]);
  expect(cart.salePayments[0]).not.toHaveProperty("installments");
});

const answering = (paymentStatus: string) =>
  ({ path: AUTH, status: 200, body: { paymentStatus, retryKey: "1" } }) as const;

test.each<
  [
    what: string,
    value: number,
    faults: Parameters<typeof disturb>[1][],
    told: string,
    next: string,
    isDoubtful: boolean,
  ]
>([
  ["refused", 300.51, [], "Crédito não aprovado.", "paymentmethods", false],
  ["not answered", 300, [{ path: AUTH, status: 500 }], "Serviço indisponível", "paymentmethods", true],
  [
    "looked into, and then answered in words that nobody knows",
    300,
    [answering("AUTHORIZING"), answering("DENIED")],
    "Status do pagamento desconhecido: DENIED",
    "installment-plan-payment",
    false,
  ],
])("a credit that is %s pays nothing", async (_what, value, faults, told, next, isDoubtful) => {
  const { app, books, cart, clock, screen } = await askForCredit(value, {}, ...faults);
  await clock.advance(5 * SECOND);
  expect(popupOf(app).request.message).toBe(told);
  await tap(app, "OK");
  await expect.poll(screen).toBe(`calderine.${next}`);
  expect([cart.salePayments.length, books()]).toEqual([0, []]);
  // Only a credit that may have been approved is told once more, with what is left to do.
  expect(app.popups.layers).toHaveLength(isDoubtful ? 1 : 0);
});

test("nobody can undo a credit from here: whoever gives it up hears what is left to do", async () => {
  const WARNING = /crediário de R\$\s300,00 interrompido em .*\. Ele já estava aprovado: peça o cancelamento/;
  const late = await askForCredit(300, {}, { path: AUTH, delay: 2000 });
  await late.ctrl.back();
  await late.clock.advance(3 * SECOND);
  expect([late.cart.salePayments.length, late.books()]).toEqual([0, ["300 open"]]);
  expect(popupOf(late.app).request.message).toMatch(WARNING);

  const { app, cart } = await askForCredit();
  expect(cart.salePayments).toHaveLength(1);
  await app.paymentService.cancel(true);
  expect(app.popups.layers).toHaveLength(1);
  expect(popupOf(app).request.message).toMatch(WARNING);
});

allOrNothing("a sale paid by store credit", (world) => open(world, 50.53));
