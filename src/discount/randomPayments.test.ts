import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { Dice } from "../../sandbox/dice";
import { openMenu, reopenMenu } from "../../sandbox/menu";
import { product } from "../../sandbox/sale";
import type { CartPromotion } from "./CartPromotion";

const PRICE = 400;
const STORE_CARD = "CONDUCTOR_CREDIT_BOOK";
/** The discounts, in reais, for each payment method. These are also given for a partial payment. */
const forAny: Record<string, number> = { CASH: 5, DEBIT: 6 };
/** These are given only when one payment pays the whole sale. The store card's is for a first purchase. */
const forAll: Record<string, number> = { CREDIT: 20, GIFT_CARD: 10, [STORE_CARD]: PRICE / 10 };
const campaigns = ["CASH", "DEBIT", "CREDIT", "GIFT_CARD"].map<CartPromotion>((formCode) => ({
  codeCampaign: formCode,
  couponDiscount: forAny[formCode] ?? forAll[formCode],
  campaignPayment: true,
  allowedPartialPayment: formCode in forAny,
  payments: [{ formCode }],
}));

test("however a sale is paid, each discount is given once, to who has earned it", async () => {
  const dice = new Dice();
  const { random, pick } = dice;
  for (let seed = 1; seed <= 50; seed++) {
    dice.seed = seed;
    const methods = [...Object.keys(forAny), ...Object.keys(forAll)];
    const world = await openMenu(
      { available_payment_methods: methods, parcials_payment_enabled: true, payment_plan_enabled: true },
      product({ unitValue: PRICE }),
    );
    const { app, cart } = world;
    const { campaignServer, fields, paymentService, screens } = app;
    cart.customer = { documentType: "CPF", document: "12345678909", firstPurchaseDiscountPercentage: 10 };
    fields.campaignEnabled = true;
    campaignServer.executeCampaigns = async () => campaigns;
    // The screens that take the payments don't matter here, so they are not opened.
    const { go } = screens;
    screens.go = (name, ...more) =>
      go.call(screens, name === "calderine.paymentmethods" ? name : "calderine.productsearch", ...more);

    const story: string[] = [];
    const paid = new Set<string>();
    let earned = 0;
    let received = 0;
    for (let due = PRICE; due > 0; due = PRICE - earned - received) {
      const menu = await reopenMenu(world);
      expect([menu.paymentValue, cart.totalValue], `seed ${seed}: ${story}`).toEqual([due, PRICE - earned]);
      const id = pick(methods);
      const [method] = menu.activeMethods.filter((each) => each.id === id);
      const isAll = due < 50 || random(3) === 0;
      const value = isAll ? due : due / 2;
      menu.changeValue(value);
      void menu.choose(method);
      await settled();
      const payment = paymentService.currentPayment;
      const isGivenUp = random(3) === 0;
      story.push(`${id} ${value} of ${due}${isGivenUp ? ", given up" : ""}`);
      if (!payment || isGivenUp) continue;

      // A gift card's balance, or the limit of a store card, may be lower than the amount.
      const isLower = id in forAll && random(3) === 0;
      if (isLower) payment.paymentValue = 10;
      if (!received && value === PRICE && !isLower) earned += forAll[id] ?? 0;
      if (!paid.has(id)) earned += forAny[id] ?? 0;
      paid.add(id);
      received += payment.paymentValue;
      const { paymentValue } = payment;
      paymentService.receive({ type: "SaleGenericPayment", paymentCodeMethod: id, paymentValue });
      app.cartService.updateCartTotalValue();
    }
    expect([cart.totalValue, paymentService.amountDue], `seed ${seed}: ${story}`).toEqual([received, 0]);
    await paymentService.cancel(false);
    expect([cart.totalValue, cart.discounts, cart.promotions]).toEqual([PRICE, [], []]);
  }
});
