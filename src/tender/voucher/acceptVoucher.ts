import type { App } from "../../app";
import { partQuestion } from "../partQuestion";
import { type Voucher, VoucherAlreadyUsedError, VoucherNotFoundError } from "./VoucherService";

/**
 * Returns the voucher if it can pay. When its balance is too low for the whole payment, the operator decides. Fails
 * when it can't pay at all.
 */
export async function acceptVoucher(
  { alertService }: App,
  voucher: Voucher | undefined,
  paymentValue: number,
  name: string,
): Promise<Voucher | undefined> {
  if (!voucher) throw new VoucherNotFoundError("Voucher não encontrado!");
  if (!voucher.value) throw new VoucherAlreadyUsedError("Voucher já utilizado!");
  if (voucher.value >= paymentValue) return voucher;
  return (await alertService.confirm(partQuestion(name, voucher.value))) ? voucher : undefined;
}
