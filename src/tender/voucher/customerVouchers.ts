import type { App } from "../../app";
import type { CartCustomer } from "../../customer/CartCustomer";
import { type Voucher, VoucherNotFoundError } from "./VoucherService";

interface Owner {
  /** His CPF. */
  document: string;
  /** The password of promotional vouchers. */
  password?: string | undefined;
  /** The sale's customer. The vouchers may belong to somebody else. */
  customer: CartCustomer | undefined;
}

/** Finds a customer's promotional vouchers. Their provider knows him by his CPF. */
export function searchOmni(
  { configService, voucherService }: App,
  { document, password = "" }: Owner,
): Promise<Voucher[]> {
  const { business, companyNumber, terminalNumber: terminal } = configService.config;
  const type = business.giftcard_service_provider;
  const nsu = configService.nsuControll.currentNSU();
  return voucherService.search({ voucherNumber: document, type, companyNumber, terminal, nsu, password });
}

/** Opens the list of the vouchers that can pay. Fails when there is none. */
export async function showVouchers(
  { cartService, utilService, voucherService }: App,
  found: Voucher[],
  { customer, document, password }: Owner,
  { voucherType, paymentValue }: { voucherType: string; paymentValue: number },
): Promise<void> {
  const payments = cartService.cart.salePayments.filter(
    ({ paymentCodeMethod }) => paymentCodeMethod === voucherType,
  );
  const isUsed = (voucher: Voucher) =>
    payments.some(({ voucherNumber }) => voucherService.isSameVoucher(voucher, voucherNumber));
  const vouchers = found.filter(
    (voucher) => voucher.status === "AVAILABLE" && voucher.value > 0 && !isUsed(voucher),
  );
  if (!vouchers.length) throw new VoucherNotFoundError("Sem cupons disponíveis!");
  const isHis = customer?.documentType === "CPF" && customer.document === document;
  await utilService.navigateWithoutHistory("calderine.voucherpaymentsearch", {
    customer: isHis ? customer : { documentType: "CPF", document },
    vouchers,
    voucherType,
    paymentValue,
    voucherCredentials: password || undefined,
  });
}
