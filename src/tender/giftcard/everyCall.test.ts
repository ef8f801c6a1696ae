import { allOrNothing } from "../../../sandbox/allOrNothing";
import { openPayment } from "../../../sandbox/payment";
import { product } from "../../../sandbox/sale";
import type { World } from "../../../sandbox/world";
import type { GiftCardInfoCtrl } from "./GiftCardInfoCtrl";
import type { GiftCardPaymentCtrl } from "./GiftCardPaymentCtrl";

async function payByGiftCard(world: World): Promise<void> {
  const screen = "calderine.giftcardtypedpayment";
  const ctrl = await openPayment<GiftCardPaymentCtrl>(world, 150, screen, { method: "GIFT_CARD" });
  Object.assign(ctrl.auth, { cardNumber: "700100000000000000016", cardPassword: "1234" });
  await ctrl.payTyped();
}

allOrNothing("a sale paid by gift card", payByGiftCard);

allOrNothing("a sale paid by gift card, and its order by a link", async (world) => {
  const { cartService, paymentService, screens } = world.app;
  cartService.changeCustomer(world.backOffice.data.customers[0]);
  cartService.addItem(product({ unitValue: 50 }));
  await payByGiftCard(world);
  if (!paymentService.totalPayments) return;
  paymentService.start("PAYMENT_LINK", 50);
  await screens.go("calderine.sitef-paymentlink");
});

allOrNothing("two gift cards", async ({ app }) => {
  for (const documentNumber of ["700100000000000000016", "700100000000000000027"])
    app.cartService.addServiceItem({ operationType: "GIFT_CARD_RELOAD", documentNumber, value: 25 });
  app.paymentService.start("SITEF_QR", 50);
  await app.screens.go("calderine.sitefqrpayment");
});

allOrNothing("a gift card that holds its money before it is paid", async ({ app }) => {
  const giftCard = { cardNumber: "700100000000000000038", balanceAvailable: 0 };
  await app.screens.go("calderine.giftcardinfo", { giftCard });
  const info = app.screens.current?.ctrl as GiftCardInfoCtrl;
  info.value = 50;
  await info.reload();
  if (!app.cartService.hasServiceItems()) return;
  app.paymentService.start("SITEF_QR", 50);
  await app.screens.go("calderine.sitefqrpayment");
});
