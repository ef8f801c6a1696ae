import type { DiscountRuleSearchResult } from "../../discount/DiscountService";
import { statusOf } from "../../foundation/failures";
import { ITEM_DISCOUNT } from "../../shell/permissions";
import type { CartCtrl } from "../CartCtrl";
import type { CartItem } from "../CartItem";

const SEARCHING = "Buscando Descontos...";

/** Whether operators may give discounts here. What an order has already paid could not be paid back by this store. */
export function givesManualDiscounts(this: CartCtrl): boolean {
  const { cartService } = this.app;
  const { preConfirmedPayments = [] } = cartService;
  return (
    this.business.manual_discount === true && !preConfirmedPayments.length && !cartService.isOnlyPacked()
  );
}

/** Opens the discounts that the back office allows for this product. In some stores a supervisor has to allow it. */
export async function showDiscounts(this: CartCtrl, line: CartItem): Promise<void> {
  const { userService } = this.app;
  const needsPermission = this.business.check_permission_manual_discount === true;
  if (needsPermission && !(await this.visit.here(userService.findAuthoriser(ITEM_DISCOUNT)))) return;
  await this.discountInItem(line);
}

export async function discountInItem(this: CartCtrl, line: CartItem): Promise<void> {
  const { busy, discountService, logService, utilService } = this.app;
  let result: DiscountRuleSearchResult | undefined;
  try {
    result = await this.visit.here(busy.during(SEARCHING, discountService.searchDiscountItem(line, false)));
  } catch (failure) {
    logService.error("Falha ao buscar descontos do produto", failure);
    // The back office answers 404 when it has no rule for the product.
    if (statusOf(failure) === 404) result = { discountRuleTypes: [] };
  }
  if (!result?.discountRuleTypes) return;
  if (result.discountRuleTypes.length)
    await utilService.navigateWithoutHistory("calderine.discountstypes", { item: line, result });
  else await this.showAlert("O produto não possui descontos disponíveis");
}

/** Opens the discounts for the whole sale, or the summary of the sale when there is nothing to choose. */
export async function discountInFiscalCoupon(this: CartCtrl): Promise<void> {
  const { busy, discountService, logService, utilService } = this.app;
  let result: DiscountRuleSearchResult | undefined;
  if (!this.cart.discounts.length) {
    try {
      result = await this.visit.here(
        busy.during(SEARCHING, discountService.searchDiscountFiscalCoupon(true)),
      );
    } catch (failure) {
      logService.error("Falha ao buscar descontos da venda", failure);
    }
  }
  if (result)
    await utilService.navigateWithoutHistory("calderine.discountstypes", { automatic: true, result });
  else await utilService.navigateWithoutHistory("calderine.purchasesummary");
}
