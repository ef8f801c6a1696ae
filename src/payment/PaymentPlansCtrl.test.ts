import { beforeEach, expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { chooseFirst, openMenu } from "../../sandbox/menu";
import { popupOf, tap } from "../../sandbox/operator";
import { product, signedIn } from "../../sandbox/sale";
import { disturb, withoutCodeOf } from "../../sandbox/steer";
import type { World } from "../../sandbox/world";
import type { App } from "../app";
import type { Business } from "../foundation/Business";
import type { PaymentPlan, PaymentPlanEvent } from "./PaymentPlan";
import type { PaymentPlansCtrl } from "./PaymentPlansCtrl";
import type { InstalmentReview } from "./plans/InstalmentReview";

const SEARCH = "/v1/paymentplan/search";
// Any two screens will do: the caller decides where the plans lead.
const BEFORE = "calderine.cart";
const NEXT = "calderine.productsearch";
let world: World;
let app: App;
beforeEach(async () => {
  world = await signedIn();
  app = world.app;
  app.cartService.addItem(product({ unitValue: 600 }));
  await app.screens.go(NEXT);
  await app.screens.go(BEFORE);
});

async function open(
  method: string,
  business: Partial<Business> = {},
  params = {},
  value = 600,
): Promise<PaymentPlansCtrl> {
  Object.assign(app.configService.config.business, business);
  app.paymentService.start(method, value);
  const flowHistory = { flow: [BEFORE], params: [] };
  await app.screens.go("calderine.paymentplans", { paymentState: NEXT, flowHistory, ...params });
  await settled();
  return app.screens.current?.ctrl as PaymentPlansCtrl;
}
const screen = () => app.screens.current?.state.name;
const answerWith = (...paymentPlanEvents: object[]) =>
  disturb(world, { path: SEARCH, status: 200, body: { paymentPlanEvents } });

test.each([
  ["3, 2, 1", {}, {}],
  ["1, 2, 3", { payment_plan_display_order: "NATURAL_INTS_NUMBER" }, {}],
  ["3, 1, 2", { payment_plan_display_order: "AS_SENT" }, {}],
  ["3, 1, 2", {}, { disableSorting: true }],
])("plans 3, 1, 2 are shown as %s with %o %o", async (order, business, params) => {
  const paymentPlans = [{ code: 3 }, { code: 1 }, { code: 2 }];
  await answerWith({ code: 20, priority: 2, paymentPlans }, { code: 10, priority: 1 });
  const { paymentEvents } = await open("CREDIT", business, params);
  expect(paymentEvents.map(({ code }) => code)).toEqual([10, 20]);
  expect(paymentEvents[1]?.paymentPlans?.map(({ code }) => code).join(", ")).toBe(order);
});

test("amounts that the store does not set are not shown, where it says so", async () => {
  const [store, authoriser] = [
    { code: 1, interestType: "STORE" },
    { code: 2, interestType: "AUTHORIZER" },
  ];
  const ctrl = await open("CREDIT", { displays_interest_installment_amounts: false });
  const shown = () =>
    [{ code: 1, paymentPlans: [store, authoriser] }, { code: 1, paymentPlans: [] }, store, authoriser].map(
      (item) => ctrl.displaysInterestInstallmentAmountsByAythorizer(item),
    );
  expect(shown()).toEqual([true, false, true, false]);
  Object.assign(app.configService.config.business, { displays_interest_installment_amounts: true });
  expect(shown()).toEqual([true, true, true, true]);
});

test("only an event that is alone is chosen by itself", async () => {
  const business = { auto_select_unique_event: true };
  const ctrl = await open("DEBIT", business);
  expect([ctrl.eventsHidden, ctrl.paymentEvent?.code]).toEqual([true, 4]);
  const other = await open("CREDIT", business);
  expect([other.eventsHidden, other.paymentEvent]).toEqual([false, undefined]);
});

test("the plan chosen goes with the payment, which is for what the plan leaves of it", async () => {
  const ctrl = await open("INSTALLMENT_PLAN");
  const [, withDownPayment] = ctrl.paymentEvents;
  if (!withDownPayment) throw new Error("no second event");
  await ctrl.selectPaymentEvent(withDownPayment);
  const plan = withDownPayment.paymentPlans?.[0] as PaymentPlan;
  const chooseAnother = () => ctrl.selectPaymentPlan(withDownPayment.paymentPlans?.[1] as PaymentPlan);
  void ctrl.selectPaymentPlan(plan);
  void chooseAnother();
  await settled();
  void chooseAnother();
  expect([screen(), app.screens.canGoBack]).toEqual([NEXT, false]);
  const { currentPayment } = app.paymentService;
  expect(currentPayment).toMatchObject({ paymentValue: 480, event: { code: 6 } });
  expect(currentPayment?.plan).toBe(plan);
  expect(plan).toMatchObject({ downPaymentValue: 120, paymentCodeEvent: 6, processorCode: "1" });
});

test.each([
  ["CHECK", false],
  ["CASH", true],
])(
  "in a menu that has only %s beside it, a plan with a down payment can be chosen: %s",
  async (other, can) => {
    const sale = await openMenu({ available_payment_methods: ["INSTALLMENT_PLAN", other] });
    sale.cart.customer = sale.world.backOffice.data.customers[0];
    const { app, ctrl } = await chooseFirst<PaymentPlansCtrl>(sale);
    await ctrl.selectPaymentEvent(ctrl.paymentEvents[1] as PaymentPlanEvent);
    void ctrl.selectPaymentPlan(ctrl.paymentEvent?.paymentPlans?.[0] as PaymentPlan);
    if (can) await expect.poll(() => sale.cart.salePayments[0]?.paymentValue).toBe(80);
    else expect(app.popups.layers).toHaveLength(1);
  },
);

test.each([
  [600, 300, 300],
  [600, 900, 600],
  [50, 900, 50],
])("of R$ %d an event for up to R$ %d pays R$ %d", async (value, maxValue, paymentValue) => {
  await answerWith({ code: 10, maxValue, paymentPlans: [{ code: 1 }] });
  const ctrl = await open("CREDIT", { auto_select_unique_event: true }, {}, value);
  void ctrl.selectPaymentPlan(ctrl.paymentEvent?.paymentPlans?.[0] as PaymentPlan);
  await settled();
  expect(app.paymentService.currentPayment).toMatchObject({ paymentValue });
});

test("when the next screen can't be loaded, the plan can be chosen again, with the same down payment", async () => {
  const ctrl = await open("INSTALLMENT_PLAN", {}, { paymentState: "calderine.installment-plan-payment" });
  await ctrl.selectPaymentEvent(ctrl.paymentEvents[1] as PaymentPlanEvent);
  withoutCodeOf(world, "InstallmentPlanPaymentCtrl");
  for (let times = 0; times < 2; times++) {
    void ctrl.selectPaymentPlan(ctrl.paymentEvent?.paymentPlans?.[0] as PaymentPlan);
    await settled();
    await tap(app, "Cancelar");
    expect(app.paymentService.currentPayment?.paymentValue).toBe(480);
  }
});

test.each([
  [{}, "Não existem eventos de pagamento para a forma escolhida."],
  [{ status: 500, body: { message: "Em manutenção." } }, "Em manutenção."],
  [{ status: 500, body: {} }, "Não foi possível processar os planos! "],
] as const)("without plans the operator is told so and goes back: %o", async (trouble, told) => {
  await disturb(world, { path: SEARCH, status: 200, body: {}, ...trouble });
  const ctrl = await open("CREDIT");
  expect([popupOf(app).request.message, ctrl.paymentEvents]).toEqual([told, []]);
  await tap(app, "OK");
  expect(screen()).toBe(BEFORE);
});

test.each([
  ["CREDIT", false, undefined, 600],
  ["INSTALLMENT_PLAN", true, true, 612],
  ["INSTALLMENT_PLAN", true, false, 600],
])("the operator goes through the instalments by %s (insurable: %s, wanted: %s)", async (...each) => {
  const [method, isInsurable, isWanted, totalValue] = each;
  const ctrl = await open(method, { payment_insurance_provider: "TORVE" });
  await ctrl.selectPaymentEvent(ctrl.paymentEvents[0] as PaymentPlanEvent);
  const plan = ctrl.paymentEvent?.paymentPlans?.find(({ code }) => `${code}`.endsWith("01")) as PaymentPlan;
  const review = async () => {
    void ctrl.selectPaymentPlan(plan);
    await settled();
    return popupOf(app).request.ctrl as InstalmentReview;
  };
  await review();
  await tap(app, "Voltar");
  expect(screen()).toBe("calderine.paymentplans");

  const shown = await review();
  expect(shown.insured !== undefined).toBe(isInsurable);
  if (isWanted !== undefined) shown.withInsurance = isWanted;
  await tap(app, "Continuar");
  expect(screen()).toBe(NEXT);
  expect(app.paymentService.currentPayment).toMatchObject({
    paymentValue: 600,
    plan: { totalValue, paymentCodeEvent: ctrl.paymentEvent?.code },
  });
});

test("a plan whose insurance can't be simulated is agreed to without one", async () => {
  const ctrl = await open("INSTALLMENT_PLAN", { payment_insurance_provider: "TORVE" });
  await ctrl.selectPaymentEvent(ctrl.paymentEvents[0] as PaymentPlanEvent);
  await disturb(world, { path: "/v1/insurance/simulate-plan", status: 500 });
  void ctrl.selectPaymentPlan(ctrl.paymentEvent?.paymentPlans?.[0] as PaymentPlan);
  await settled();
  expect(popupOf(app).request).toMatchObject({ title: "Parcelas", ctrl: { insured: undefined } });
});
