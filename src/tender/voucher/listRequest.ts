import type { App } from "../../app";
import { authDetails } from "./authDetails";
import type { VoucherListParams } from "./VoucherPaymentSearchCtrl";
import type { Voucher } from "./VoucherService";
import { type VoucherUse, voucherRequest } from "./voucherRequest";

/**
 * The request that takes the current payment from a voucher in its owner's list. Each kind of voucher has its own
 * fields.
 */
export function listRequest(app: App, params: VoucherListParams, voucher: Voucher, value: number) {
  const { voucherType: type } = params;
  const use = uses[type] ?? wholeVoucher;
  return voucherRequest(app, { type, ...use(app, params, voucher, value) });
}

type Use = (app: App, params: VoucherListParams, voucher: Voucher, value: number) => Omit<VoucherUse, "type">;

// No request names the voucher before it has paid: an undo could free a voucher that was spent elsewhere.
const uses: Record<string, Use> = {
  VOUCHER_GIVEX: ({ cartService, voucherService }, { customer, voucherType }, voucher, value) => ({
    pending: { voucherOwner: customer },
    ask: (contextUid) =>
      voucherService.authorizeBySerialNumber({
        type: voucherType,
        cardISO: voucher.cardISO,
        serialNumber: voucher.serialNumber,
        value,
        nsu: cartService.cart.nsu,
        customerDocument: { value: customer?.document, type: customer?.documentType },
        contextUid,
      }),
    record: ({ authorizationCode }) => ({
      paymentAuthorizationCode: authorizationCode,
      voucherOwner: customer,
    }),
  }),

  VOUCHER_OMNI: (app, { customer, voucherCredentials }, _voucher, value) => {
    const { cartService, configService, voucherService } = app;
    const { business, companyNumber, storeNumber, terminalNumber } = configService.config;
    const type = business.giftcard_service_provider;
    return {
      pending: { paymentCodeMethod: type, voucherOwner: customer },
      ask: (contextUid) =>
        voucherService.authorize({
          nsu: cartService.cart.nsu,
          voucherNumber: customer?.document,
          storeNumber,
          type,
          value,
          companyNumber,
          terminalNumber,
          contextUid,
          password: voucherCredentials,
        }),
      record: ({ authorizationCode, voucherNumber }) => ({
        paymentCodeMethod: "VOUCHER_PROMO",
        // As a text, the number has a mark before the owner's document.
        voucherNumber: typeof voucherNumber === "string" ? voucherNumber.slice(1) : voucherNumber,
        paymentAuthorizationCode: authorizationCode,
        voucherOwner: customer,
      }),
    };
  },
};

const wholeVoucher: Use = (app, { voucherType: type }, voucher) => {
  const { configService, platform, voucherService } = app;
  const { companyNumber, storeNumber, terminalNumber } = configService.config;
  const { nsuControll } = configService;
  const { imei, model, number, value } = voucher;
  return {
    pending: {},
    ask: (contextUid) =>
      voucherService.authorize({
        nsu: nsuControll.incrementNSU(),
        voucherNumber: number,
        storeNumber,
        type,
        value,
        companyNumber,
        terminalNumber,
        contextUid,
        ...authDetails(app, voucher),
        date: platform.clock.now().toISOString(),
        undoNsu: type === "VOUCHER_HALVIX" ? nsuControll.incrementNSU() : null,
      }),
    record: ({ businessReceipt, paymentMethod, safeNsu, value: granted }) => ({
      paymentCodeMethod: paymentMethod || type,
      paymentValue: granted || value,
      voucherNumber: number,
      cardNumber: number,
      model,
      imei,
      bussinessPaymentVoucher: businessReceipt,
      safeNsu,
    }),
  };
};
