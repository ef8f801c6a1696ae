import type { DiscountLimit, DiscountRule } from "./DiscountService";

type RoleDiscount = NonNullable<DiscountRule["roleBasedDiscounts"]>[number];

/**
 * What an operator of this role may give off this price, in reais: the rules that he sees, and those that somebody has
 * to show him. Where a rule has a limit for his role, that one counts.
 */
export function offeredRules(rules: DiscountRule[], role: string | undefined, price: number) {
  const discounts: DiscountRule[] = [];
  const discountsHidden: DiscountRule[] = [];
  for (const rule of rules) {
    const ofRole = rule.roleBasedDiscounts?.find(({ roleId }) => isSameCode(roleId, role));
    const offered = ofRole ? { ...rule, discount: limitOf(ofRole, price) } : rule;
    const isForAll = Object.keys(rule.discount ?? {}).length > 0;
    if (rule.hidden && isForAll) discountsHidden.push(offered);
    else {
      // What both everybody and the role may give stands there for each.
      if (isForAll) discounts.push(offered);
      if (ofRole) discounts.push(offered);
    }
  }
  return { discounts, discountsHidden };
}

/** The more generous of both, in the form in which the store gave it. */
function limitOf({ value, percentage }: RoleDiscount, price: number): DiscountLimit {
  const percent: DiscountLimit = { max: percentage?.max, type: "PERCENT" };
  if (!value) return percentage ? percent : {};
  const isPercentMore = percentage && ((percentage.max ?? 0) * price) / 100 > (value.max ?? 0);
  return isPercentMore ? percent : { max: value.max, type: "VALUE" };
}

/** A number and a text that reads as that number are one code. */
function isSameCode(one: string | number, other: string | number | undefined): boolean {
  return one === other || (typeof one !== typeof other && Number(one) === Number(other));
}
