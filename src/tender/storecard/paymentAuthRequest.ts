import type { App } from "../../app";
import { MathUtils } from "../../foundation/MathUtils";
import type { CurrentPayment } from "../../payment/CurrentPayment";
import type { PaymentAuthRequest } from "./PrivateLabelService";

/** The request to the provider of a store card for a payment. */
export function paymentAuthRequest(
  { cartService, logService, userService }: App,
  { paymentMethod, paymentValue, plan }: CurrentPayment,
  proof: Pick<PaymentAuthRequest, "password" | "photo">,
): PaymentAuthRequest {
  const { customer } = cartService.cart;
  const request = {
    cardNumber: customer?.cardNumber,
    documentValue: customer?.document,
    operatorNumber: userService.operatorCode() ?? "",
    ...proof,
  };
  if (!plan) return request;
  const { charges, discount, firstInstalment, instalments = [] } = plan;
  const value = MathUtils.subtract(paymentValue, discount);
  logService.info(`Valor do desconto: [${discount}]`);
  logService.info(`Valor ajustado: [${value}]`);
  logService.info(`Juros: [${charges}]`);
  return {
    ...request,
    installmentsNumber: instalments.length,
    firstInstallmentDate: firstInstalment?.dueDate,
    paymentMethod,
    paymentValue: value,
    taxIncluded: Boolean(charges),
    insuranceIncluded: instalments.some(({ insuranceValue = 0 }) => insuranceValue > 0),
  };
}
