import { expect, test } from "vitest";
import { settled } from "../../../sandbox/devices/handClock";
import { popupOf, tap } from "../../../sandbox/operator";
import { onHandheld, product } from "../../../sandbox/sale";
import type { Biometrics } from "../../customer/CartCustomer";
import type { PaymentPlansCtrl } from "../PaymentPlansCtrl";

const NEXT = "calderine.productsearch";
const MENU = "calderine.cart";
const SEND = "Confirma envio da foto para validação da biometria?: Sim";
const REFUSED = "Pagamento com Vak Pay não autorizado!: OK";
const photo: Biometrics = { id: "B1", faceImage: "AAAA" };

test.each<[method: string, Biometrics | undefined, steps: string[], screen: string]>([
  ["DEBIT", undefined, [], NEXT],
  [
    "CREDIT",
    undefined,
    [
      "Erro de comunicação com a validação da biometria, não será possível utilizar esta forma de pagamento!: OK",
    ],
    MENU,
  ],
  ["CREDIT", { id: "B1", enabled: true }, [SEND], NEXT],
  [
    "CREDIT",
    { id: "B2", enabled: true },
    [SEND, "Biometria não identificada. Deseja efetuar uma nova captura?: Não", REFUSED],
    MENU,
  ],
  ["CREDIT", photo, ["O cliente é o mesmo da foto?: Sim"], NEXT],
  ["CREDIT", photo, ["O cliente é o mesmo da foto?: Não", REFUSED], MENU],
  ["CREDIT", { id: "B1" }, [REFUSED], MENU],
  // The card of Vak Pay is found by the CPF alone, so the payer is compared with his photo if there is one.
  ["VAK_PAY", { ...photo, enabled: true }, ["O cliente é o mesmo da foto?: Não", REFUSED], MENU],
  ["VAK_PAY", photo, ["O cliente é o mesmo da foto?: Sim"], NEXT],
  ["VAK_PAY", { id: "B1" }, [], NEXT],
])("%s by %j: %j", async (method, biometrics, steps, screen) => {
  const world = await onHandheld();
  const { app, clock } = world;
  app.configService.config.business.biometric_payment_methods = ["CREDIT"];
  app.cartService.addItem(product({ unitValue: 600 }));
  app.cartService.changeCustomer({ ...world.backOffice.data.customers[0], biometrics });
  app.paymentService.start(method, 600);
  const flowHistory = { flow: [MENU], params: [] };
  await app.screens.go("calderine.paymentplans", { paymentState: NEXT, flowHistory });
  await settled();
  const ctrl = app.screens.current?.ctrl as PaymentPlansCtrl;
  const [event] = ctrl.paymentEvents;
  const [plan] = event?.paymentPlans ?? [];
  if (!event || !plan) throw new Error("no plans");
  await ctrl.selectPaymentEvent(event);
  void ctrl.selectPaymentPlan(plan);
  for (const step of steps) {
    const [question, button = ""] = step.split(": ");
    await clock.advance(2000);
    const { title, message } = popupOf(app).request;
    expect([title, `${message}`]).toContain(question);
    await tap(app, button);
  }
  await expect.poll(() => app.screens.current?.state.name).toBe(screen);
});
