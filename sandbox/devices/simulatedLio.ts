import type { Lio, LioCheckout, LioItem } from "../../src/platform/lio";
import type { EFTTransactionResult } from "../../src/platform/tef";
import { resultOf } from "./cardResults";
import type { SimulatedReader } from "./simulatedReader";

/** A terminal that takes cards by itself: the same cards as the reader, but by orders. */
export class SimulatedLio implements Lio {
  readonly orders: { nsu: number; items: LioItem[] }[] = [];
  readonly checkouts: LioCheckout[] = [];
  isReady = true;
  /** What the next payment is refused with; "PAYMENT_CANCELLED" by the customer. */
  refusal = "";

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
    this.orders.push(order);
  }

  async checkout(payment: LioCheckout): Promise<EFTTransactionResult> {
    const { nsu, amount: cents, paymentMethod: type } = payment;
    if (!this.orders.some((order) => order.nsu === nsu)) throw new Error("ORDER_NOT_FOUND");
    const { refusal } = this;
    this.refusal = "";
    if (refusal) throw new Error(refusal);
    this.checkouts.push(payment);
    const approved = await this.reader.network.approve({ coupon: `${nsu}`, type: `${type}`, cents });
    return { ...resultOf(approved, `${payment.installments}`), NSU: undefined };
  }

  confirmOrder = ({ nsu }: { nsu: number }) => this.settle("confirm", nsu);
  cancelOrder = ({ nsu }: { nsu: number }) => this.settle("undo", nsu);

  private async settle(what: "confirm" | "undo", nsu: number): Promise<void> {
    const { network } = this.reader;
    const first = network.payments.find(({ coupon, state }) => coupon === `${nsu}` && state === "open");
    if (!first) throw new Error("ORDER_NOT_FOUND");
    await network.settle(what, first.number, true);
  }
}
