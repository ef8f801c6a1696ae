import type { App } from "../app";
import { mayHaveHappened } from "../foundation/failures";
import type { Order } from "./Order";
import { ordersOf } from "./ordersOf";

/**
 * Has the back office make the order of one sale. Asked twice, it would make two: so an order that nobody has answered for
 * is looked for, and changed where it is found.
 */
export class OrderRequest {
  /** Nobody knows whether this one was made. */
  private unanswered: { order: Order; date: Date } | undefined;

  constructor(private readonly app: App) {}

  get isUnanswered(): boolean {
    return this.unanswered !== undefined;
  }

  /** `ask` must not repeat its call by itself. */
  async make(order: Order, ask: () => Promise<Order>): Promise<Order> {
    const earlier = await this.find();
    const made = earlier ? await this.bringUpToDate(earlier, order) : await this.askOnce(order, ask);
    this.unanswered = undefined;
    return made;
  }

  /** The order that was made without an answer, if there is one. Fails while nobody can tell. */
  async find(): Promise<Order | undefined> {
    if (!this.unanswered) return undefined;
    const { date, order } = this.unanswered;
    const [made] = await ordersOf(this.app, { ...order, date });
    return made;
  }

  /** The sale goes another way: an order that was made without an answer goes again, in this one. */
  async giveUp(goes: (order: Order) => Promise<unknown>): Promise<void> {
    const made = await this.find();
    if (made) await goes(withoutStock(made));
    this.unanswered = undefined;
  }

  /** The sale may have changed since. An order that has gone on, as one that is paid, stays as it is. */
  private async bringUpToDate(earlier: Order, order: Order): Promise<Order> {
    if (earlier.status !== order.status) return earlier;
    return this.app.orderService.update({ ...earlier, ...order });
  }

  private async askOnce(order: Order, ask: () => Promise<Order>): Promise<Order> {
    const { heldStock, platform } = this.app;
    const date = platform.clock.now();
    await heldStock.goesInto(order);
    try {
      return await ask();
    } catch (failure) {
      if (!mayHaveHappened(failure)) throw failure;
      this.unanswered = { order, date };
      const made = await this.find().catch(() => undefined);
      if (!made) throw failure;
      return made;
    }
  }
}

/** An order that is cancelled gives back its stock. What is reserved for a sale that goes on must not be among it. */
export function withoutStock(order: Order): Order {
  return { ...order, fiscalItems: order.fiscalItems.map(({ inventory, ...line }) => line) };
}
