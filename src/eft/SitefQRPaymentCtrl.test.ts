import { expect, test } from "vitest";
import { cardSale } from "../../sandbox/cardSale";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { product } from "../../sandbox/sale";
import type { CurrentPayment } from "../payment/CurrentPayment";
import type { SitefQRPaymentCtrl } from "./SitefQRPaymentCtrl";

const SECOND = 1000;

/** A sale of 100 reais, of which the customer's wallet is to pay 60. */
async function payByWallet(payment: Partial<CurrentPayment> = {}, provider = "Quor") {
  const world = await cardSale(provider);
  const { app } = world;
  const { cart } = app.cartService;
  app.cartService.addItem(product({ unitValue: 100 }));
  cart.customer = { documentType: "CPF", document: "52998224725" };
  Object.assign(app.paymentService.initPayment("SITEF_QR", 60), payment);
  await app.screens.go("calderine.sitefqrpayment");
  await settled();
  return {
    world,
    app,
    cart,
    ctrl: app.screens.current?.ctrl as SitefQRPaymentCtrl,
    screen: () => app.screens.current?.state.name,
    state: () => world.backOffice.data.books.entries.map(({ history }) => history.join()),
  };
}

test("the wallet pays what its code says, and the payment is confirmed as a card's", async () => {
  const { app, cart, ctrl, screen, state, world } = await payByWallet({ plan: { code: 7, discount: 10 } });
  expect(ctrl.dialogue.qrCode).toContain("/sandbox/phone/");
  expect(world.tef.turns[0].parameters).toMatchObject({
    ValorTransacao: "6000",
    DevolveStringQRCode: "1",
    CPFColetado: "52998224725",
    ListaVouchersNaoAceitos: "01,02,03,04,05,06,07,99",
  });
  await world.clock.advance(5 * SECOND);
  expect([...cart.salePayments]).toMatchObject([
    {
      type: "SaleEWalletPayment",
      paymentCodeMethod: "SITEF_QR",
      paymentValue: 50,
      paymentAuthorizerCode: "0005",
      walletID: "7",
      walletName: "CARTEIRA EXEMPLO",
      walletProductType: "DEBIT",
      walletPaymentDocument: "52998224725",
    },
  ]);
  expect(cart.discounts).toMatchObject([{ source: "PLAN", value: 10 }]);
  await expect.poll(screen).toBe("calderine.paymentmethods");
  await app.paymentProcessor.confirm(cart.nsu);
  expect(state()).toEqual(["authorise,confirm"]);
});

test("a reader that settles a sale as one is told once of a card and a wallet", async () => {
  const { app, cart, state, world } = await payByWallet({ paymentValue: 40 }, "SoftwareExpress");
  await world.clock.advance(5 * SECOND);
  app.paymentService.initPayment("SITEF_QR", 50);
  await app.screens.go("calderine.sitefqrpayment");
  await world.clock.advance(5 * SECOND);
  expect(cart.salePayments).toHaveLength(2);
  await app.paymentProcessor.undo(cart.nsu);
  await settled();
  expect(state()).toEqual(["authorise,undo", "authorise,undo"]);
});

test("back leads to the menu once the reader agrees; whoever has paid by then has paid", async () => {
  for (const isPaid of [false, true]) {
    const { cart, ctrl, screen, state, world } = await payByWallet();
    await world.clock.advance((isPaid ? 3 : 1) * SECOND);
    ctrl.goBack();
    expect(ctrl.isBackButtonDisabled()).toBe(true);
    await world.clock.advance(5 * SECOND);
    await expect.poll(screen).toBe("calderine.paymentmethods");
    expect([cart.salePayments.length, state()]).toEqual(isPaid ? [1, ["authorise"]] : [0, []]);
  }
});

test("what an unknown provider has taken goes back", async () => {
  const { app, cart, screen, state, world } = await payByWallet();
  app.configService.config.tefserver.provider = "Outro";
  world.tef.providers = ["Outro"];
  await world.clock.advance(5 * SECOND);
  expect(`${popupOf(app).request.message}`).toContain("Pagamentos existentes foram desfeitos.");
  await tap(app, "OK");
  expect(`${popupOf(app).request.message}`).toBe("TEF provider not implemented!");
  await tap(app, "OK");
  await expect.poll(screen).toBe("calderine.paymentmethods");
  expect([cart.salePayments.length, state()]).toEqual([0, ["authorise,undo"]]);
});
