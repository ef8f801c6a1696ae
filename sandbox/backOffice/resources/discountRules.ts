import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";

/** The highest discount that an operator may give alone, in percent. */
const OWN_LIMIT = 10;

/** The rules by which operators give discounts, and the check whether they may. */
export function discountRules(routes: Routes, office: BackOffice): void {
  const typesFor = (productCode?: string) =>
    office.data.discountRules.find((rules) => rules.productCode === productCode)?.types;

  for (const path of ["search", "search/coupon"])
    routes.post(`/v1/discount/rules/${path}`, (call) =>
      call.json({ discountRuleTypes: typesFor(call.var.body.productCode) ?? [] }),
    );

  for (const path of ["item", "coupon"])
    routes.post(`/v1/discount/rules/authorization/${path}`, (call) => {
      const { discountRuleInfo: asked, authorizer, fiscalItem, fiscalItems } = call.var.body;
      const refuse = (authorizationInfo: string) => call.json({ authorizationInfo });
      const type = typesFor(fiscalItem?.productCode)?.find(({ code }) => code === asked.discountRuleType);
      const rule = type?.discountRules?.find(({ code }) => code === asked.discountRuleCode);
      if (!rule) return refuse("INVALID_DISCOUNT_RULE");

      const lines: { unitValue: number; quantitySold: number }[] = fiscalItem ? [fiscalItem] : fiscalItems;
      const price = lines.reduce((sum, line) => sum + line.unitValue * line.quantitySold, 0);
      const inReais = (value: number, kind: unknown) => (kind === "PERCENT" ? (price * value) / 100 : value);
      const discount = inReais(asked.discountValue, asked.discountType);
      const { min = 0, max = price, type: kind } = rule.discount ?? {};
      if (!(discount > 0 && discount >= inReais(min, kind) && discount <= inReais(max, kind)))
        return refuse("INVALID_DISCOUNT_VALUE");

      const user = authorizer ? office.user(authorizer.username) : call.var.user;
      if (authorizer && user?.password !== authorizer.password) return refuse("INVALID_CREDENTIALS");
      if (discount > inReais(OWN_LIMIT, "PERCENT") && !user?.permissions.includes("item-discount"))
        return refuse("UNAUTHORIZED");
      // The discount of a product is given for each unit. Cents that can't be divided stay with the store.
      const cents = Math.floor(Math.round(discount * 100) / (fiscalItem?.quantitySold ?? 1));
      return call.json({ authorizationInfo: "AUTHORIZED", discountValue: cents / 100 });
    });
}
