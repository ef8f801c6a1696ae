import type { App } from "../../app";
import { confirmCustomerPhoto } from "../../customer/customerPhoto";
import { FaceBiometricsModal } from "../../customer/FaceBiometricsModal";
import type { Visit } from "../../shell/Visit";
import type { CurrentPayment } from "../CurrentPayment";

/**
 * Whether the payer was recognised, if the method needs that. Some methods need a known face. For Vak Pay, whose card
 * is found by the CPF alone, the operator compares the payer with his photo if there is one. A refusal is shown to the
 * operator.
 */
export async function isPayerKnown(
  app: App,
  visit: Visit,
  { customer, paymentMethod }: CurrentPayment,
): Promise<boolean> {
  const { alertService, biometricsService, cartService } = app;
  const payer = customer ?? cartService.cart.customer;
  const needsFace = biometricsService.isBiometricPaymentMethod(paymentMethod);
  const hasPhoto = biometricsService.getCustomerFaceImage(payer) !== undefined;
  if (!needsFace && !(paymentMethod === "VAK_PAY" && hasPhoto)) return true;
  if (!biometricsService.hasCustomerBiometricsInfo(payer)) {
    await alertService.error(
      "Erro de comunicação com a validação da biometria, não será possível utilizar esta forma de pagamento!",
    );
    return false;
  }
  const isKnown =
    needsFace && biometricsService.isCustomerBiometricsEnabled(payer)
      ? new FaceBiometricsModal(app, payer, "SALE").open().then(() => true)
      : confirmCustomerPhoto(app, payer);
  if (await visit.here(isKnown.catch(() => false))) return true;
  await alertService.error("Pagamento com Vak Pay não autorizado!");
  return false;
}
