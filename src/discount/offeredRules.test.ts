import { expect, test } from "vitest";
import type { DiscountRule } from "./DiscountService";
import { offeredRules } from "./offeredRules";

const rule = (fields: Partial<DiscountRule>): DiscountRule => ({
  code: "1",
  description: "Regra",
  ...fields,
});
const own = { max: 30, type: "VALUE" } as const;
const five = { max: 5 };

test.each<[name: string, rule: Partial<DiscountRule>, seen: unknown[], hidden: unknown[]]>([
  ["for everybody", { discount: own }, [own], []],
  ["without a limit", { discount: {} }, [], []],
  ["hidden", { hidden: true, discount: own }, [], [own]],
  [
    "of another role",
    { discount: {}, roleBasedDiscounts: [{ roleId: "OPERADOR", percentage: five }] },
    [],
    [],
  ],
  [
    "of the role, by number",
    { roleBasedDiscounts: [{ roleId: 7, percentage: five }] },
    [{ max: 5, type: "PERCENT" }],
    [],
  ],
  [
    "for everybody and the role",
    { discount: own, roleBasedDiscounts: [{ roleId: "7", value: five }] },
    [
      { max: 5, type: "VALUE" },
      { max: 5, type: "VALUE" },
    ],
    [],
  ],
  [
    "hidden, of the role too",
    { hidden: true, discount: own, roleBasedDiscounts: [{ roleId: "7", value: five }] },
    [],
    [{ max: 5, type: "VALUE" }],
  ],
])("a rule %s", (_name, fields, seen, hidden) => {
  const { discounts, discountsHidden } = offeredRules([rule(fields)], "7", 100);
  expect([discounts, discountsHidden].map((list) => list.map(({ discount }) => discount))).toEqual([
    seen,
    hidden,
  ]);
});

test.each([
  [100, { max: 10, type: "VALUE" }],
  [150, { max: 10, type: "PERCENT" }],
])("at a price of R$ %d the higher limit of the role counts", (price, discount) => {
  const both = rule({ roleBasedDiscounts: [{ roleId: "7", value: { max: 10 }, percentage: { max: 10 } }] });
  expect(offeredRules([both], "7", price).discounts).toMatchObject([{ discount }]);
});
