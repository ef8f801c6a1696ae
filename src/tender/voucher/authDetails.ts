import type { App } from "../../app";
import type { Voucher, VoucherAuthRequest } from "./VoucherService";

/** What some vouchers are authorised with besides: who sells, and who buys. */
export function authDetails(
  { cartService, userService }: App,
  { mac }: Voucher,
): Pick<VoucherAuthRequest, "operator" | "authorizer" | "document" | "documentType" | "mac"> {
  const { document = null, documentType = null } = cartService.cart.customer ?? {};
  const seller = { code: userService.operatorCode(), name: userService.operatorName() };
  return { operator: seller, authorizer: seller, document, documentType, mac };
}
