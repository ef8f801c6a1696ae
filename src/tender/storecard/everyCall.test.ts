import { expect, test } from "vitest";
import { everyDisaster, firstFault } from "../../../sandbox/disasters";
import { product } from "../../../sandbox/sale";
import type { World } from "../../../sandbox/world";
import type { ScreenName } from "../../shell/states";
// Loaded beforehand: the clock of the test does not wait for them.
import "../../fiscal/PaymentresultCtrl";
import "../../payment/PaymentMethodsCtrl";
import "./PrivateLabelPaymentCtrl";
import "./PrivateLabelPaymentV1Ctrl";

/** What the menu does before these screens open, which take the money by themselves. */
const ways: [screen: ScreenName, method: string, value: number][] = [
  ["calderine.privatelabelpayment", "LEGACY_CLIENT", 50],
  ["calderine.privatelabelpaymentv1", "LEGACY_CLIENT", 50.53],
];

test.each(ways.flatMap((way) => everyDisaster.map((disaster) => [...way, disaster] as const)))(
  "%s with %s of R$ %d: whenever %s, the sale is made with its payment, or not at all",
  async (screen, method, value, disaster) => {
    const sell = async ({ app, backOffice }: World) => {
      const { business } = app.configService.config;
      business.payment_auth_providers = { LEGACY_CLIENT: "CORVANE_V1" };
      app.cartService.addItem(product({ unitValue: value }));
      app.cartService.changeCustomer(backOffice.data.customers[0]);
      app.paymentService.start(method, value, { privateLabel: true });
      Object.assign(app.paymentService.currentPayment ?? {}, { plan: { code: 1, instalments: [] } });
      await app.screens.go(screen);
    };
    expect(await firstFault(disaster, sell)).toBeUndefined();
  },
  60_000,
);
