import { expect, test } from "vitest";
import { popupOf, tap } from "../../../sandbox/operator";
import { product, signedIn } from "../../../sandbox/sale";
import type { PaymentlinkCustomerConfirmationCtrl } from "./PaymentlinkCustomerConfirmationCtrl";

test("the link goes to the phone that the customer names, and to no wrong one", async () => {
  const { app } = await signedIn();
  const { cart } = app.cartService;
  app.configService.config.business.payment_link_send_methods = ["SMS", "E-MAIL"];
  app.cartService.addItem(product());
  app.paymentService.start("PAYMENT_LINK", 10);
  cart.paymentLinkSettings.messageReceiverCustomer = { name: "Ana", phoneNumber: "+55 (11) 3265-4321" };
  await app.screens.go("calderine.paymentlinkRecipientCustomerConfirmation");
  const ctrl = app.screens.current?.ctrl as PaymentlinkCustomerConfirmationCtrl;
  expect([ctrl.means, ctrl.mean]).toEqual([["SMS"], "SMS"]);
  expect([ctrl.phoneNumber, ctrl.isValid]).toEqual(["1132654321", false]);

  ctrl.phoneNumber = "00987654321";
  void ctrl.confirm();
  expect(popupOf(app).request.message).toBe("Telefone inválido");
  await tap(app, "OK");
  expect(cart.paymentLinkSettings.messageReceiverCustomer.phoneNumber).toBe("+55 (11) 3265-4321");

  ctrl.phoneNumber = "11987654321";
  await ctrl.confirm();
  expect(cart.paymentLinkSettings).toEqual({
    meanOfSendingMessage: "SMS",
    messageReceiverCustomer: { name: "Ana", phoneNumber: "11987654321" },
  });
  expect(app.screens.current?.state.name).toBe("calderine.paymentlink");
});
