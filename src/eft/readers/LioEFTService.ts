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

  constructor(app: App) {
    super(app);
    this.kit?.init(application).catch((failure) => app.alertService.restError(failure));
  }

  obstacleTo(transaction: EFTTransactionParameters): string | undefined {
    if (!this.kit) return "Provedor TEF não suportado para esta versão do plugin";
    return paymentMethodOf(transaction) ? undefined : "Payment method not supported";
  }

  async executeTransaction(transaction: EFTTransactionParameters): Promise<EFTTransactionResult> {
    const { nsu, salePayments } = this.app.cartService.cart;
    const kit = this.kit as Lio;
    try {
      await kit.isBound({}).catch(() => kit.bind({}));
      if (this.order?.salePayments !== salePayments) await this.placeOrder(kit);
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

  /** The order goes; the customer gets his money back by hand. */
  async undoTransaction(nsu?: string): Promise<void> {
    if (!nsu || !this.kit) return;
    if (this.order?.nsu === Number(nsu)) this.order = undefined;
    const message = await this.kit.cancelOrder({ nsu: Number(nsu) }).then(
      () => "Efetuar o(s) cancelamento(s) do pagamento(s) em Minha LIO > Cancelamento de vendas.",
      () => "Efetuar o cancelamento(s) do pagamento(s) em Minha LIO > Cancelamento de vendas.",
    );
    await this.app.alertService.info(message);
  }

  async confirmTransaction(nsu: string): Promise<void> {
    this.kit?.confirmOrder({ nsu: Number(nsu) }).catch(() => {});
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
