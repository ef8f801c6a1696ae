import type { App } from "../../app";
import { MathUtils } from "../../foundation/MathUtils";
import { RETURN_ITEM_FIELDS, type ReturnItem, type Transaction, type TransactionItem } from "../Transaction";
import { isOfToday, isReversible, leavesUnits, linesToReturn, paidFor } from "./reversals";
import type { SaleOperationParams } from "./TransactionSearchCtrl";

/** A line of the sale, and how many of its units come back. */
export interface ChosenLine {
  item: TransactionItem;
  quantity: number;
}

/** Chooses the goods that come back: units with their own numbers, or everything when the sale is annulled. */
export class TransactionProductListCtrl {
  readonly lines: ChosenLine[];

  constructor(
    readonly app: App,
    _visit: unknown,
    readonly params: SaleOperationParams & { sourceTransaction: Transaction },
  ) {
    const available = linesToReturn(params.sourceTransaction);
    this.lines = this.isWhole
      ? available.map((item) => ({ item, quantity: item.quantity }))
      : available.filter(({ uuid }) => uuid).map((item) => ({ item, quantity: 0 }));
  }

  /** Whether the whole sale is annulled. Then nothing can be chosen. */
  get isWhole(): boolean {
    return this.params.op === "ANNULMENT";
  }

  get chosen(): ChosenLine[] {
    return this.lines.filter(({ quantity }) => quantity > 0);
  }

  /** The value of the chosen goods, in reais. */
  get total(): number {
    if (this.isWhole) return this.params.sourceTransaction.totalValue;
    return this.chosen.reduce((sum, { item, quantity }) => MathUtils.add(sum, paidFor(item, quantity)), 0);
  }

  /** Chooses one unit of the line, or none. */
  toggle(line: ChosenLine): void {
    line.quantity = line.quantity ? 0 : 1;
  }

  async goOn(): Promise<void> {
    const { alertService, utilService } = this.app;
    const { authorizer, op, sourceTransaction } = this.params;
    const fiscalItems = this.chosen.map((line) => this.returned(line));
    const obstacle = this.obstacleTo(fiscalItems);
    if (obstacle) {
      await alertService.error(obstacle);
      return;
    }
    const data = { sourceTransaction, fiscalItems };
    await utilService.navigateForward("calderine.transactionjustification", { op, authorizer, data });
  }

  private obstacleTo(items: ReturnItem[]): string | undefined {
    const { op, sourceTransaction: sale } = this.params;
    if (!items.length) return "Escolha pelo menos um produto da lista.";
    if (op !== "RETURN") return undefined;
    if (!isReversible(sale))
      return "Só é possível cancelamento de Crédito, Débito, QR Quor e Link de Pagamentos, favor efetuar operação no PDV";
    if (isOfToday(this.app, sale) && leavesUnits(sale, items))
      return "Não é possível realizar estorno parcial para para pagamento em Cartão, QR Quor e Link de Pagamentos na data atual";
    return undefined;
  }

  private returned({ item, quantity }: ChosenLine): ReturnItem {
    const { productDescription: name = "" } = item;
    const source = this.isWhole ? { ...item, description: name, compactDescription: name } : item;
    const line = Object.fromEntries(RETURN_ITEM_FIELDS.map((field) => [field, source[field]]));
    return { ...(line as ReturnItem), quantity, totalValue: paidFor(item, quantity) };
  }
}
