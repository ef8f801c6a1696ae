import type { Lio, LioCheckout, LioItem } from "../../src/platform/lio";
import type { EFTTransactionResult } from "../../src/platform/tef";
import { resultOf } from "./cardResults";
import type { SimulatedReader } from "./simulatedReader";

interface LioOrder {
  nsu: number;
  items: LioItem[];
  /** The numbers of the order's payments. */
  paid: string[];
  state: "open" | "confirmed" | "cancelled";
}

/**
 * A terminal that takes cards without a reader. It takes the same cards, but by orders. To cancel an order gives no
 * money back: the operator does that at the terminal, by `cancelSale`.
 */
export class SimulatedLio implements Lio {
  readonly keeps = ["orders", "checkouts"];
  orders: LioOrder[] = [];
  checkouts: LioCheckout[] = [];
  isReady = false;
  /** The reason why the next payment is refused. "PAYMENT_CANCELLED" means that the customer gave up. */
  refusal = "";
  /** The time that the customer takes for his next payment, in milliseconds. */
  pause = 0;

  constructor(private readonly reader: SimulatedReader) {}

  async init(): Promise<void> {}
  async bind(): Promise<void> {
    this.isReady = true;
  }
  async unbind(): Promise<void> {
    this.isReady = false;
  }
  async isBound(): Promise<void> {
    if (!this.isReady) throw new Error("NOT_BOUND");
  }

  async placeOrder(order: { nsu: number; items: LioItem[] }): Promise<void> {
    await this.isBound();
    this.orders.push({ ...order, paid: [], state: "open" });
  }

  async checkout(payment: LioCheckout): Promise<EFTTransactionResult> {
    const { nsu, amount: cents, paymentMethod: type } = payment;
    const order = this.open(nsu);
    const { pause, reader } = this;
    const refusal = this.refusal || (cents % 100 === 51 && "CARTAO RECUSADO");
    this.refusal = "";
    this.pause = 0;
    if (pause) await new Promise<void>((goOn) => reader.clock.after(pause, goOn));
    if (cents % 100 === 52) await new Promise(() => {});
    if (refusal) throw new Error(refusal);
    this.checkouts.push(payment);
    const approved = await reader.network.approve({ coupon: `${nsu}`, type: `${type}`, cents });
    order.paid.push(approved.number);
    return { ...resultOf(approved, `${payment.installments}`), NSU: undefined };
  }

  async confirmOrder({ nsu }: { nsu: number }): Promise<void> {
    await this.isBound();
    const order = this.open(nsu);
    order.state = "confirmed";
    const { network } = this.reader;
    const charged = network.payments.filter(
      ({ number, state }) => state === "open" && order.paid.includes(number),
    );
    for (const { number } of charged) await network.settle("confirm", number, false);
  }

  async cancelOrder({ nsu }: { nsu: number }): Promise<void> {
    await this.isBound();
    this.open(nsu).state = "cancelled";
  }

  /** Gives this payment back, as "Minha LIO > Cancelamento de vendas" does. Returns whether there was one. */
  async cancelSale(value: number): Promise<boolean> {
    const { network } = this.reader;
    const charged = network.payments.findLast(
      ({ cents, state }) => state !== "undone" && cents === Math.round(value * 100),
    );
    return charged !== undefined && network.settle("undo", charged.number, false);
  }

  private open(nsu: number): LioOrder {
    const order = this.orders.findLast((each) => each.nsu === nsu);
    if (order?.state !== "open") throw new Error("ORDER_NOT_FOUND");
    return order;
  }
}
