import type { App } from "../../app";
import { Turns } from "../../capture/Turns";
import { formatMoney } from "../../foundation/money";
import type { Visit } from "../../shell/Visit";
import { acceptVoucher } from "./acceptVoucher";
import type { Voucher, VoucherAuthRequest } from "./VoucherService";
import { voucherRequest } from "./voucherRequest";

interface Habits {
  /** The kind of voucher. */
  type: string;
  /** What the operator wants to pay, in reais. */
  paymentValue: number;
  /** How a question names it that holds less than that. */
  name: string;
  /** Asks the operator about one that holds enough. */
  confirm?(number: string): Promise<boolean>;
  /** What its provider is told beside the payment. */
  details?(voucher: Voucher): Partial<VoucherAuthRequest>;
}

/** Pays with vouchers whose numbers are read or typed. */
export class NumberedVoucher {
  /** Those whose provider is asked, or will be. */
  private readonly inFlight = new Set<string>();
  /** Only if one does not pay, the next one is asked. */
  private readonly turns = new Turns();

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly habits: Habits,
  ) {}

  /** Fails with what the operator is to read; ends when he has decided against it. */
  async pay(number: string): Promise<void> {
    const { app, inFlight, visit } = this;
    const { busy, configService, voucherService } = app;
    const { confirm, name, paymentValue, type } = this.habits;
    voucherService.checkVoucherUsed(type, number);
    const { companyNumber, terminalNumber: terminal } = configService.config;
    const search = voucherService.search({ voucherNumber: number, type, companyNumber, terminal });
    const [found] = await visit.here(busy.during("Por favor, aguarde...", search));
    const voucher = await visit.here(acceptVoucher(app, found, paymentValue, name));
    if (!voucher) return;
    if (confirm && voucher.value >= paymentValue && !(await visit.here(confirm(number)))) return;

    if (inFlight.has(voucher.number))
      throw new Error(`Aguarde o processamento do Voucher '${voucher.number}' antes de tentar utilizá-lo`);
    inFlight.add(voucher.number);
    await this.turns.take(() => this.spend(voucher)).finally(() => inFlight.delete(voucher.number));
  }

  private async spend(voucher: Voucher): Promise<void> {
    const { app, visit } = this;
    const { busy, logService, paymentService, utilService } = app;
    const { paymentValue, type } = this.habits;
    const amount = paymentService.start(type, Math.min(voucher.value, paymentValue));
    const [held, wanted, used] = [voucher.value, paymentValue, amount].map((each) => formatMoney(each));
    logService.info(`Saldo do cartão é ${held} e o pagamento solicitado ${wanted}. Será utilizado ${used}.`);
    try {
      if (amount) await paymentService.take(visit, this.request(voucher, amount));
    } catch (failure) {
      await visit.here(paymentService.giveUp());
      throw failure;
    }
    await visit.here(busy.during("Por favor, aguarde...", utilService.navigateAfterReceivedPayment()));
  }

  private request(voucher: Voucher, value: number) {
    const { details, type } = this.habits;
    const { cartService, configService, voucherService } = this.app;
    const { companyNumber, storeNumber, terminalNumber } = configService.config;
    const { number: voucherNumber } = voucher;
    const terminal = { companyNumber, terminalNumber };
    const nsu = configService.nsuControll.currentNSU();
    return voucherRequest(this.app, {
      type,
      pending: { ...terminal, voucherNumber, voucherOwner: cartService.cart.customer },
      ask: (contextUid) =>
        voucherService.authorize({
          nsu,
          voucherNumber,
          storeNumber,
          type,
          value,
          ...terminal,
          contextUid,
          ...details?.(voucher),
        }),
      record: ({ authorizationCode, safeNsu }) => ({ paymentAuthorizationCode: authorizationCode, safeNsu }),
    });
  }
}
