import type { App } from "../../app";
import { messageOf } from "../../foundation/failures";
import type { Lio } from "../../platform/lio";
import type { EFTTransactionResult } from "../../platform/tef";
import { type EFTTransactionParameters, transactionType } from "../transactionType";
import { EFTServiceBase } from "./EFTServiceBase";
import { inCents } from "./parameterString";

/** This app at the maker of the terminal. */
const application = {
  clientId: import.meta.env.VITE_LIO_CLIENT_ID ?? "",
  token: import.meta.env.VITE_LIO_TOKEN ?? "",
};

const PMNT_METHOD_DEBIT = 0x0111;
const PMNT_METHOD_CREDIT = 0x0211;
const PMNT_METHOD_CREDIT_INSTALLMENTS_STORE = 0x0222;
const PMNT_CANCELLED = "PAYMENT_CANCELLED";

/** A terminal that takes cards by itself, and knows payments by the number of their sale. */
export class LioEFTService extends EFTServiceBase {
  /** The order under which a card has paid, and the payments of its sale: numbers come again every day. */
  private order: { nsu: number; salePayments: object } | undefined;
  /** The last order that was confirmed: a card that was approved too late for its sale does not cancel it. */
  private confirmed: number | undefined;

  constructor(app: App) {
    super(app);
    this.kit?.init(application).catch((failure) => app.alertService.restError(failure));
  }

  override get hearsAlways(): boolean {
    return true;
  }

  obstacleTo(transaction: EFTTransactionParameters): string | undefined {
    if (!this.kit) return "Provedor TEF não suportado para esta versão do plugin";
    // It would charge whatever card is put in.
    if (transaction.typedCardNumber)
      return "Este terminal só cobra o cartão que for inserido nele. Escolha outra forma de pagamento.";
    return paymentMethodOf(transaction) ? undefined : "Payment method not supported";
  }

  async executeTransaction(transaction: EFTTransactionParameters): Promise<EFTTransactionResult> {
    const { nsu, salePayments } = this.app.cartService.cart;
    try {
      const kit = await this.bound();
      if (this.order?.salePayments !== salePayments || this.order.nsu !== nsu) await this.placeOrder(kit);
      const result = await kit.checkout({
        nsu,
        amount: Number(inCents(transaction.amount)),
        installments: transaction.instalmentsNumber ?? 1,
        paymentMethod: paymentMethodOf(transaction) as number,
      });
      this.order = { nsu, salePayments };
      return { ...result, NSU: result.NSU || `${nsu}` };
    } catch (failure) {
      const message = messageOf(failure, "");
      throw new Error(message === PMNT_CANCELLED ? "Transação cancelada" : message);
    }
  }

  /** The order goes, unless another card of it counts. The money stays until the operator gives it back by hand. */
  async undoTransaction(nsu?: string): Promise<void> {
    const order = Number(nsu);
    if (!order || order === this.confirmed || this.app.paymentProcessor.countsOnCard(order)) return;
    if (this.order?.nsu === order) this.order = undefined;
    this.tell((kit) => kit.cancelOrder({ nsu: order }));
  }

  async confirmTransaction(nsu: string): Promise<void> {
    const order = Number(nsu);
    // Every card of the sale comes with the same one.
    if (order === this.confirmed) return;
    this.confirmed = order;
    this.tell((kit) => kit.confirmOrder({ nsu: order }));
  }

  /** No money depends on it: nobody waits for the answer. */
  private tell(call: (kit: Lio) => Promise<void>): void {
    this.bound()
      .then(call)
      .catch((failure) => this.app.logService.warn(messageOf(failure, "Lio"), failure));
  }

  /** The kit, which has to be bound after each start. */
  private async bound(): Promise<Lio> {
    const kit = this.kit as Lio;
    await kit.isBound({}).catch(() => kit.bind({}));
    return kit;
  }

  private get kit(): Lio | undefined {
    return this.app.platform.lio;
  }

  private async placeOrder(kit: Lio): Promise<void> {
    const { nsu, fiscalItems } = this.app.cartService.cart;
    const items = fiscalItems.map(({ productCode, productDescription, unitValue, quantitySold }) => ({
      sku: productCode,
      name: productDescription,
      value: Number(inCents(unitValue)),
      quantity: quantitySold,
    }));
    await kit.placeOrder({ nsu, items });
    this.confirmed = undefined;
  }
}

function paymentMethodOf({ transactionType: type, instalmentsNumber }: EFTTransactionParameters) {
  const { CREDIT, CREDIT_WITH_INSTALMENTS, DEBIT } = transactionType;
  if (type === DEBIT) return PMNT_METHOD_DEBIT;
  if (type === CREDIT && instalmentsNumber === 1) return PMNT_METHOD_CREDIT;
  return type === CREDIT || type === CREDIT_WITH_INSTALMENTS
    ? PMNT_METHOD_CREDIT_INSTALLMENTS_STORE
    : undefined;
}
