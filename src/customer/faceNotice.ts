import type { App } from "../app";
import type { CartCustomer } from "./CartCustomer";

/** Whether any of the store's cards can be paid with by face. */
export function asksForFaces({ configService }: App): boolean {
  const { payment_auth_methods } = configService.config.business;
  return Object.values(payment_auth_methods ?? {}).includes("FACE_DETECTION");
}

/** The notice for the operator when the customer can't pay by face. */
export function faceNotice(app: App, { faceBiometryStatus: status = "" }: CartCustomer): string | undefined {
  if (["INACTIVE", "NO_DATA"].includes(status))
    return "Cliente não possui biometria facial. Para pagamento com TVL ou Lumo, direcione-o para cadastro!";
  if (status === "OFFLINE" && asksForFaces(app))
    return "Serviço de reconhecimento facial indisponível. Pagamentos com TVL ou Lumo serão realizados através da senha do cliente.";
}
