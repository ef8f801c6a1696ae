import type { DiscountLimit, DiscountRule } from "./DiscountService";

type RoleDiscount = NonNullable<DiscountRule["roleBasedDiscounts"]>[number];

/**
 * The rules for an operator of this role: those that he sees, and hidden ones, which need a permission. `price` is in
 * reais. If a rule has a limit for his role, that limit counts.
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
      // A rule for everybody that also has a limit for the role is listed twice.
      if (isForAll) discounts.push(offered);
      if (ofRole) discounts.push(offered);
    }
  }
  return { discounts, discountsHidden };
}

/** The higher limit of the two, in the form in which the store has set it. */
function limitOf({ value, percentage }: RoleDiscount, price: number): DiscountLimit {
  const percent: DiscountLimit = { max: percentage?.max, type: "PERCENT" };
  if (!value) return percentage ? percent : {};
  const isPercentMore = percentage && ((percentage.max ?? 0) * price) / 100 > (value.max ?? 0);
  return isPercentMore ? percent : { max: value.max, type: "VALUE" };
}

/** Compares two codes. A number equals a text that reads as this number. */
function isSameCode(one: string | number, other: string | number | undefined): boolean {
  return one === other || (typeof one !== typeof other && Number(one) === Number(other));
}
