import { expect, test } from "vitest";
import { openCart } from "../../sandbox/cart";
import { popupOf, tap } from "../../sandbox/operator";
import { product } from "../../sandbox/sale";
import { callsTo, disturb, withoutCodeOf } from "../../sandbox/steer";

const PAYMENT = "/v1/orders/financial/payment/generic";

/** Opens a sale of a hundred reais. */
const openSale = (business = {}) => openCart(business, product({ unitValue: 100 }));

test.each([
  [true, 97],
  [false, 95],
])(
  "a plan's discount and charges are felt by the sale; charges are part of the payment: %s",
  async (isPart, value) => {
    const { app, cart, world } = await openSale({ apply_charges_on_payment_value: isPart });
    Object.assign(app.paymentService.initPayment("CDC_DIGITAL_PAYMENT_BOOK", 100), {
      predefinedDetails: { paymentAuthorizerBrandName: "LUMO" },
      plan: {
        code: 7,
        paymentCodeEvent: 3,
        externalCode: "X",
        provider: "HALVIX",
        discount: 5,
        charges: 2,
        firstInstalment: { dueDate: "2027-04-10" },
        instalments: [{ number: 1, dueDate: "2027-04-10", instalmentValue: 97 }],
      },
    });
    await app.screens.go("calderine.genericpayment");
    await world.clock.advance(400);
    expect([...cart.salePayments]).toEqual([
      {
        type: "SaleGenericPayment",
        paymentSequence: 0,
        paymentCodeMethod: "CDC_DIGITAL_PAYMENT_BOOK",
        paymentValue: value,
        paymentCodePlan: 7,
        paymentCodeEvent: 3,
        numberOfInstallments: 1,
        dateTofirstInstalment: "2027-04-10",
        installments: [
          {
            paymentSequence: 1,
            installmentsNumber: 1,
            instalmentDateExpiration: "2027-04-10",
            installmentValue: 97,
          },
        ],
        chargeValue: 2,
        iofValue: 0,
        paymentAuthorizerBrandType: "LUMO",
      },
    ]);
    expect([cart.totalValue, cart.additionalCharge, app.paymentService.totalPayments]).toEqual([95, 2, 95]);
    await expect.poll(() => app.screens.current?.state.name).toBe("calderine.paymentresult");
  },
);

test.each([
  ["brings its documents", 200, [{ sequenceId: 1 }]],
  ["is paid without those that can't be had", 500, [{ sequenceId: 9 }]],
] as const)("an order %s", async (_what, status, documents) => {
  const { app, cart, world } = await openSale();
  const order = {
    orderNumber: "77",
    orderDate: "2027-03-10",
    cupomFooterNote: { textLines: ["Volte sempre"] },
  };
  const printed = { genericOrderPaymentsFinancialDocuments: [{ sequenceId: 9 }] };
  Object.assign(cart, { orderRetrieved: true, orderStatus: "CHECKOUT", ...order, ...printed });
  await disturb(world, { path: PAYMENT, status, body: { data: [{ sequenceId: 1 }] } });
  app.paymentService.initPayment("CASH", 100);
  cart.cashChange = 50;
  await app.screens.go("calderine.genericpayment");
  await world.clock.advance(400);

  const [call] = await callsTo(world, PAYMENT);
  expect(call?.body).toMatchObject({
    sale: { cashChange: 0, salePayments: [{ paymentValue: 100 }] },
    orderInfo: { orderNumber: "77", footerTextLines: ["Volte sempre"], sellerName: cart.operatorCode },
    appInfo: { name: "Nerva Tolmo" },
  });
  expect(call?.body).not.toHaveProperty("sale.orderStatus");
  expect([cart.genericOrderPaymentsFinancialDocuments, cart.cashChange]).toEqual([documents, 50]);
  await expect.poll(() => app.screens.current?.state.name).toBe("calderine.paymentresult");
});

test("without a payment the operator is told, and chooses again", async () => {
  const { app, world } = await openSale();
  await app.screens.go("calderine.genericpayment");
  await world.clock.advance(200);
  expect(popupOf(app).request.message).toBe(
    "Nenhum pagamento foi iniciado. Escolha a forma de pagamento novamente.",
  );
  await tap(app, "OK");
  await expect.poll(() => app.screens.current?.state.name).toBe("calderine.paymentmethods");
});

test("when the next screen can't be loaded the payment stands, and the sale goes on from the menu", async () => {
  const { app, cart, world } = await openSale();
  app.paymentService.initPayment("CASH", 100);
  await app.screens.go("calderine.genericpayment");
  const { code } = app.platform;
  withoutCodeOf(world, "PaymentresultCtrl");
  await world.clock.advance(400);
  // The menu tries again by itself, too.
  for (let times = 0; times < 2; times++) await tap(app, "Cancelar");
  expect([app.screens.current?.state.name, cart.salePayments.length]).toEqual([
    "calderine.paymentmethods",
    1,
  ]);
  expect(app.popups.layers).toEqual([]);
  app.platform.code = code;
  await app.utilService.navigateAfterReceivedPayment();
  await expect.poll(() => app.screens.current?.state.name).toBe("calderine.paymentresult");
});
