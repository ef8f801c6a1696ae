import type { CouponSearchAnswer } from "../../customer/CustomerService";
import { messageOf } from "../../foundation/failures";
import { amountIn } from "../../foundation/values";
import type { PopupHandle, PopupInput } from "../../shell/Popups";
import { text } from "../../shell/text";
import type { CartCtrl } from "../CartCtrl";
import type { EngineCoupon } from "../SaleCart";

/** Asks for the customer's coupon and takes it into the sale. */
export async function insertCoupon(this: CartCtrl): Promise<void> {
  const { alertService, popups } = this.app;
  // Who uses a coupon is told to the back office when the sale ends.
  if (!this.isIdentified) return alertService.warn("Favor identificar cliente!");

  const input: PopupInput = { type: "tel", placeholder: "Informe o cupom de desconto", value: "" };
  const code = await popups.show<string>({
    title: "Cupom",
    input,
    buttons: [
      { text: "Cancelar", cancel: true },
      { text: "Pesquisar", main: true, onTap: () => (input.value ? { answer: input.value } : undefined) },
    ],
  });
  if (code) await takeCoupon(this, code);
}

/** A code stands for one discount of the sale, or for coupons that the promotion engine takes into account. */
async function takeCoupon(ctrl: CartCtrl, couponCode: string): Promise<void> {
  const { automaticDiscounts, busy, cartService, customerService, platform } = ctrl.app;
  const { customer } = ctrl.cart;
  const request = { cpf: customer?.document, couponCode, sessionData: cartService.getSessionData() };
  const search = busy.during("Consultando...", customerService.searchCoupon(request));
  let answer: CouponSearchAnswer | undefined;
  try {
    answer = await ctrl.visit.here(search);
  } catch (failure) {
    return void ctrl.showAlert(messageOf(failure, "Não foi possível consultar o cupom."));
  }

  const coupons = answer?.coupons ?? [];
  const found = answer?.result?.[0];
  const value = amountIn(found?.value);
  if (found && !(new Date(found.end) > platform.clock.now())) ctrl.showAlert("Cupom Expirado");
  else if (found && value) {
    const { couponCode: indentifierCode, valueType: type } = found;
    try {
      cartService.replaceDiscount({ value, indentifierCode, type, source: "COUPON" });
      if (customer) customer.coupon = { couponCode: indentifierCode, value };
    } catch {
      // More was paid than the sale would cost, as the operator has read.
    }
  } else if (found || !coupons.length) ctrl.showAlert("Cupom não encontrado");
  else
    void automaticDiscounts.change(() => {
      for (const coupon of coupons) cartService.addCoupon(coupon);
    });
}

export function showCoupons(this: CartCtrl): void {
  const remove = (coupon: EngineCoupon) => void this.removeCoupon(coupon, list);
  const list = this.app.alertService.showAlertList(
    "Cupons",
    this.cart.coupons,
    [{ field: "barcode" }],
    remove,
  );
}

/** Asks, and takes a coupon off the sale. The list is shown anew for as long as there are others. */
export async function removeCoupon(
  this: CartCtrl,
  { barcode = "" }: EngineCoupon,
  list?: PopupHandle<void>,
): Promise<void> {
  const { alertService, automaticDiscounts, cartService } = this.app;
  if (!(await alertService.confirm(text`Deseja remover o Cupom: <b>${barcode}</b>?`))) return;
  list?.close();
  await this.visit.here(automaticDiscounts.change(() => cartService.removeCoupon(barcode)));
  if (cartService.countCoupons()) this.showCoupons();
}

export function showGiftBenefts(this: CartCtrl): void {
  this.app.alertService.showAlertList("Presentes", this.cart.giftBenefits, [{ field: "giftType" }]);
}

export function showSuggestions(this: CartCtrl): void {
  this.app.alertService.showAlertList("Sugestões", this.cart.suggestions, [{ field: "descriptor" }]);
}
