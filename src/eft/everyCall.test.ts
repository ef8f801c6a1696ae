import { allOrNothing } from "../../sandbox/allOrNothing";
import { openPayment, payByCard } from "../../sandbox/payment";
import { product } from "../../sandbox/sale";
import { saleToClose } from "../fiscal/closing/sale";

allOrNothing("a phone's credit, paid by card", async ({ app }) => {
  const documentNumber = "11987654321";
  app.cartService.addServiceItem({ operationType: "MOBILE_RECHARGE", documentNumber, value: 50 });
  app.paymentService.start("CREDIT", 50);
  await app.screens.go("calderine.tefpayment");
});

allOrNothing(
  "a sale paid by two cards, which their server settles as one",
  async ({ app }) => {
    const { cartService, closingService, paymentService } = app;
    cartService.addItem(product({ unitValue: 50 }));
    try {
      for (const value of [30, 20]) {
        paymentService.start("CREDIT", value);
        await payByCard(app, value);
      }
    } catch {
      return paymentService.cancel(false);
    }
    await closingService.close("sale", saleToClose(app));
  },
  { provider: "SoftwareExpress" },
);

allOrNothing("a sale paid by the card reader's QR code", (world) =>
  openPayment(world, 50, "calderine.sitefqrpayment", { method: "SITEF_QR" }),
);

allOrNothing("a sale paid by a wallet", (world) =>
  openPayment(world, 50, "calderine.e-wallet-payment", {
    paymentValue: 50,
    paymentMethod: { id: "QR_QUOR" },
  }),
);

allOrNothing("a sale paid by link", (world) => {
  const { cartService } = world.app;
  cartService.changeCustomer(world.backOffice.data.customers[0]);
  cartService.cart.paymentLinkSettings.messageReceiverCustomer = { phoneNumber: "11987654321" };
  return openPayment(world, 50, "calderine.paymentlink", { method: "PAYMENT_LINK" });
});
