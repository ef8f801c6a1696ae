import type { App } from "../../app";
import { messageOf } from "../../foundation/failures";
import type { Lio } from "../../platform/lio";
import type { EFTTransactionResult } from "../../platform/tef";
import { type EFTTransactionParameters, transactionType } from "../transactionType";
import { EFTServiceBase } from "./EFTServiceBase";
import { inCents } from "./parameterString";

/** The credentials of this app at the maker of the LIO terminals. */
const application = {
  clientId: import.meta.env.VITE_LIO_CLIENT_ID ?? "",
  token: import.meta.env.VITE_LIO_TOKEN ?? "",
};

const PMNT_METHOD_DEBIT = 0x0111;
const PMNT_METHOD_CREDIT = 0x0211;
const PMNT_METHOD_CREDIT_INSTALLMENTS_STORE = 0x0222;
const PMNT_CANCELLED = "PAYMENT_CANCELLED";

/** A LIO terminal: it takes cards without a separate reader, and identifies payments by the number of their sale. */
export class LioEFTService extends EFTServiceBase {
  /**
   * The order under which a card has paid. `salePayments` tells which sale it is, because the numbers come again every
   * day.
   */
  private order: { nsu: number; salePayments: object } | undefined;
  /** The last order that was confirmed. A card that was approved too late for its sale must not cancel it. */
  private confirmed: number | undefined;

  constructor(app: App) {
    super(app);
    this.kit
      ?.init(application)
      .catch((failure) =>
        app.alertService.restError(
          failure,
          "Este terminal não pode cobrar cartões agora. Reinicie o aplicativo.",
        ),
      );
  }

  override get hearsAlways(): boolean {
    return true;
  }

  obstacleTo(transaction: EFTTransactionParameters): string | undefined {
    if (!this.kit) return "Provedor TEF não suportado para esta versão do plugin";
    // The terminal would charge whatever card is inserted.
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

  /**
   * Cancels the order, unless another card of it counts. That doesn't return the money: the operator does it by hand.
   */
  async undoTransaction(nsu?: string): Promise<void> {
    const order = Number(nsu);
    if (!order || order === this.confirmed || this.app.paymentProcessor.countsOnCard(order)) return;
    if (this.order?.nsu === order) this.order = undefined;
    this.tell((kit) => kit.cancelOrder({ nsu: order }));
  }

  async confirmTransaction(nsu: string): Promise<void> {
    const order = Number(nsu);
    // All cards of a sale come with the same order.
    if (order === this.confirmed) return;
    this.confirmed = order;
    this.tell((kit) => kit.confirmOrder({ nsu: order }));
  }

  /** Tells the terminal something without waiting for the answer, because no money depends on it. */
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
