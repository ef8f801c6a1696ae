import type { App } from "../../app";
import type { ScreenName } from "../../shell/states";
import type { PaymentMethodOption } from "./methods";

/**
 * The screen for a payment with this store card. It depends on the card's provider, and on how the holder is
 * identified. Undefined when the card can't pay. Messages to the operator don't delay the payment.
 */
export function checkPrivateLabelState(
  { alertService, cartService, configService }: App,
  { id }: PaymentMethodOption,
  standard: ScreenName,
): ScreenName | undefined {
  const { payment_auth_methods, payment_auth_providers } = configService.config.business;
  const isV1 = payment_auth_providers?.[id] === "CORVANE_V1";
  const screen = isV1 ? "calderine.privatelabelpaymentv1" : standard;
  const status = cartService.cart.customer?.faceBiometryStatus;
  if (payment_auth_methods?.[id] !== "FACE_DETECTION" || !status) return screen;

  const isTotvsCard = id.startsWith("TOTVSCARD_");
  if (status === "OFFLINE") {
    alertService.info(
      "Serviço de reconhecimento facial indisponível. Operação será realizada através da senha do cliente.",
    );
    if (isTotvsCard) return undefined;
    return id.startsWith("CONDUCTOR_") ? "calderine.tefpayment" : screen;
  }
  if (status === "INACTIVE" || status === "NO_DATA") {
    alertService.warn(
      "Cliente não possui biometria facial. Para pagamento com TVL ou Lumo, direcione-o para cadastro!",
    );
    if (isTotvsCard) return undefined;
  }
  if (isV1) return "calderine.privatelabelbiopayment";
  alertService.warn("Provedor de pagamento configurado não suporta autenticação por biometria facial");
}
