import type { App } from "../../app";
import type { Voucher, VoucherAuthRequest } from "./VoucherService";

/** Fields that some kinds of voucher need to pay: the seller and the customer. */
export function authDetails(
  { cartService, userService }: App,
  { mac }: Voucher,
): Pick<VoucherAuthRequest, "operator" | "authorizer" | "document" | "documentType" | "mac"> {
  const { document = null, documentType = null } = cartService.cart.customer ?? {};
  const seller = { code: userService.operatorCode(), name: userService.operatorName() };
  return { operator: seller, authorizer: seller, document, documentType, mac };
}
