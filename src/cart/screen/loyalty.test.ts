import { expect, test } from "vitest";
import { openCart } from "../../../sandbox/cart";
import { popupOf, tap } from "../../../sandbox/operator";
import { product } from "../../../sandbox/sale";

test("the customer is asked for his points only where they pay for something", async () => {
  const { app, cart, ctrl } = await openCart({ loyalty_enabled: true, loyalty_provider: "PROMO" }, product());
  await ctrl.validateLoyaltyPointsUse();
  cart.loyalty.totalDiscount = 2.5;
  const choice = ctrl.validateLoyaltyPointsUse();
  expect(popupOf(app).request).toMatchObject({
    title: "Fidelidade",
    message: "Saldo de R$ 2.50 disponível para esta compra. Deseja utilizar?",
  });
  await tap(app, "Não");
  await choice;
  ctrl.business.loyalty_provider = "OTHER";
  await ctrl.validateLoyaltyPointsUse();
});
