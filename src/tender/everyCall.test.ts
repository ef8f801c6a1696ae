import { expect, test } from "vitest";
import { everyDisaster, firstFault } from "../../sandbox/disasters";
import { product } from "../../sandbox/sale";
import type { World } from "../../sandbox/world";
import type { ScreenName } from "../shell/states";
import type { GiftCardInfoCtrl } from "./giftcard/GiftCardInfoCtrl";
import type { GiftCardPaymentCtrl } from "./giftcard/GiftCardPaymentCtrl";
import type { VoucherPaymentCtrl } from "./voucher/VoucherPaymentCtrl";
import { VoucherPaymentSearchCtrl } from "./voucher/VoucherPaymentSearchCtrl";
import type { VoucherPaymentSearchOptionsCtrl } from "./voucher/VoucherPaymentSearchOptionsCtrl";
// Loaded beforehand: the clock of the test does not wait for them.
import "../fiscal/PaymentresultCtrl";
import "../payment/PaymentMethodsCtrl";
import "../eft/EWalletPaymentCtrl";
import "../eft/SitefQRPaymentCtrl";
import "../eft/TefPaymentCtrl";
import "../cart/CartCtrl";
import "./giftcard/GiftCardInfoCtrl";
import "./giftcard/GiftCardPaymentCtrl";
import "./link/PaymentLinkCtrl";
import "./link/SitefPaymentLinkCtrl";
import "./voucher/VoucherPaymentCtrl";
import "./voucher/VoucherPaymentSearchOptionsCtrl";

/** A sale as far as the screen that takes its payment. */
async function open<Ctrl>(
  { app }: World,
  unitValue: number,
  screen: ScreenName,
  { method, ...params }: { method?: string; [param: string]: unknown } = {},
): Promise<Ctrl> {
  app.cartService.addItem(product({ unitValue }));
  if (method) app.paymentService.start(method, unitValue);
  await app.screens.go<ScreenName>(screen, params);
  return app.screens.current?.ctrl as Ctrl;
}

/** All vouchers of an owner, as the operator finds them by his CPF. */
async function useVouchers(world: World, unitValue: number, voucherType: string): Promise<void> {
  const { screens } = world.app;
  const params = { paymentValue: unitValue, voucherType, isPasswordRequired: true };
  const screen = "calderine.voucherpaymentsearchoptions";
  const options = await open<VoucherPaymentSearchOptionsCtrl>(world, unitValue, screen, params);
  options.show("CPF");
  Object.assign(options.voucherInput, { value: "52998224725", password: "1234" });
  await options.confirm();
  const list = screens.current?.ctrl;
  if (!(list instanceof VoucherPaymentSearchCtrl)) return;
  for (const voucher of list.vouchers) list.choose(voucher);
  await list.use();
}

const ways: Record<string, (world: World) => unknown> = {
  async "a gift card"(world) {
    const screen = "calderine.giftcardtypedpayment";
    const ctrl = await open<GiftCardPaymentCtrl>(world, 150, screen, { method: "GIFT_CARD" });
    Object.assign(ctrl.auth, { cardNumber: "700100000000000000016", cardPassword: "1234" });
    await ctrl.payTyped();
  },
  async "a QR code, for a gift card that holds its money before"({ app }) {
    const giftCard = { cardNumber: "700100000000000000038", balanceAvailable: 0 };
    await app.screens.go("calderine.giftcardinfo", { giftCard });
    const info = app.screens.current?.ctrl as GiftCardInfoCtrl;
    info.value = 50;
    await info.reload();
    if (!app.cartService.hasServiceItems()) return;
    app.paymentService.start("SITEF_QR", 50);
    await app.screens.go("calderine.sitefqrpayment");
  },
  async "a card, for a phone's credit"({ app }) {
    const documentNumber = "11987654321";
    app.cartService.addServiceItem({ operationType: "MOBILE_RECHARGE", documentNumber, value: 50 });
    app.paymentService.start("CREDIT", 50);
    await app.screens.go("calderine.tefpayment");
  },
  "two exchange vouchers": (world) => useVouchers(world, 70, "VOUCHER_GIVEX"),
  "a promotional voucher": (world) => useVouchers(world, 30, "VOUCHER_OMNI"),
  async "a return credit"(world) {
    const ctrl = await open<VoucherPaymentCtrl>(world, 45.9, "calderine.voucherpayment");
    ctrl.voucherCode = "3001";
    await ctrl.useVoucher();
  },
  async "a QR code, for gift cards"({ app }) {
    for (const documentNumber of ["700100000000000000016", "700100000000000000027"])
      app.cartService.addServiceItem({ operationType: "GIFT_CARD_RELOAD", documentNumber, value: 25 });
    app.paymentService.start("SITEF_QR", 50);
    await app.screens.go("calderine.sitefqrpayment");
  },
  "the card reader's QR code": (world) => open(world, 50, "calderine.sitefqrpayment", { method: "SITEF_QR" }),
  "a wallet": (world) =>
    open(world, 50, "calderine.e-wallet-payment", { paymentValue: 50, paymentMethod: { id: "QR_QUOR" } }),
  "a link"(world) {
    const { cartService } = world.app;
    cartService.changeCustomer(world.backOffice.data.customers[0]);
    cartService.cart.paymentLinkSettings.messageReceiverCustomer = { phoneNumber: "11987654321" };
    return open(world, 50, "calderine.paymentlink", { method: "PAYMENT_LINK" });
  },
  async "a gift card, and its order by a link"(world) {
    const { cartService, paymentService, screens } = world.app;
    cartService.changeCustomer(world.backOffice.data.customers[0]);
    cartService.addItem(product({ unitValue: 50 }));
    await ways["a gift card"]?.(world);
    if (!paymentService.totalPayments) return;
    paymentService.start("PAYMENT_LINK", 50);
    await screens.go("calderine.sitef-paymentlink");
  },
};

test.each(Object.keys(ways).flatMap((way) => everyDisaster.map((disaster) => [way, disaster] as const)))(
  "paid by %s, whenever %s, a sale is made with its payment, or none",
  async (way, disaster) => {
    expect(await firstFault(disaster, (world) => ways[way]?.(world))).toBeUndefined();
  },
);
