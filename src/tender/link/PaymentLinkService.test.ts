import { expect, test } from "vitest";
import { openSale } from "../../../sandbox/sale";
import type { Digits } from "../../foundation/BaseConfig";

test.each<[moment: string, storeNumber: Digits, terminalNumber: Digits, nsu: number, number: string]>([
  ["2027-03-10T23:05:07-03:00", 12, 3, 105, "0887035001200030105"],
  // A link of the next month. Its number differs, though the digits of both dates have the same sum.
  ["2027-04-09T23:05:07-03:00", 12, 3, 105, "0917035001200030105"],
  ["2026-01-02T10:20:30-03:00", "0120015", "00017", 100_105, "0455060001500170105"],
])(
  "a link of %s, store %s, terminal %s has its number",
  (moment, storeNumber, terminalNumber, nsu, number) => {
    const { app, world } = openSale();
    world.clock.sleep(Date.parse(moment) - world.clock.now().getTime());
    Object.assign(app.configService.config, { storeNumber, terminalNumber });
    app.configService.nsuControll.updateStorageNSU({ nsu, date: moment });
    expect(app.paymentLinkService.getOrderNumber()).toBe(number);
  },
);

test("a link is paid by what the store accepts there, alone or two together", () => {
  const { app } = openSale({ paymentlink_available_payment_methods: ["PIX", "MULTI_CREDIT", "CHEQUE"] });
  const plans = app.paymentLinkService.getPlansQuor(100);
  expect(plans.acceptedMethod).toEqual(["PIX"]);
  expect(plans.acceptedMethodsCombination).toEqual([["CREDIT_CARD", "CREDIT_CARD"]]);
  expect(plans.installments).toHaveLength(12);
  expect(plans.installments[5]).toEqual({ installment: 6, amount: 100 / 6, withInterest: false });
});
