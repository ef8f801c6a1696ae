import type { App } from "../app";
import { isRefusal, mayHaveHappened } from "../foundation/failures";
import type { Order } from "./Order";
import { ordersOf } from "./ordersOf";

/** The time until an order that could not be given up is given up again, in milliseconds. */
export const REPEAT_AFTER = 10_000;

/**
 * Asks the back office to make an order of one sale. A repeated request would make a second order. So when an answer is
 * lost, this looks for the order, and updates it if it was made.
 */
export class OrderRequest {
  /** An order that may exist, though the sale doesn't know it: its answer was lost, or it could not be cancelled. */
  private unanswered: { order: Order; date: Date } | undefined;
  private turn: Promise<unknown> = Promise.resolve();
  private stopRepeating = () => {};

  constructor(private readonly app: App) {}

  get isUnanswered(): boolean {
    return this.unanswered !== undefined;
  }

  /** Makes the order, or updates the one that was made already. `ask` must not repeat its call by itself. */
  make(order: Order, ask: () => Promise<Order>): Promise<Order> {
    return this.inTurn(async () => {
      this.stopRepeating();
      const earlier = await this.find();
      const made = earlier ? await this.bringUpToDate(earlier, order) : await this.askOnce(order, ask);
      this.unanswered = undefined;
      return made;
    });
  }

  /** Finds the order that was made although its answer was lost. Throws when the back office can't be asked. */
  async find(): Promise<Order | undefined> {
    if (!this.unanswered) return undefined;
    const { date, order } = this.unanswered;
    const [made] = await ordersOf(this.app, { ...order, date });
    return made;
  }

  /**
   * Call this when the sale doesn't become this order after all. `goes` has to remove the order. It is looked for, too, when
   * nobody answered whether it was made. If this fails, call it again before the sale is paid. With `untilDone` it also
   * repeats itself in the background, until the back office agrees or refuses, or the sale makes the order again. The sale
   * must get another number then: under the old one, an order that it makes later could be taken for this one.
   */
  giveUp(goes: (order: Order) => Promise<unknown>, order?: Order, untilDone = false): Promise<void> {
    const { clock } = this.app.platform;
    return this.inTurn(async () => {
      if (order) this.unanswered = { order, date: clock.now() };
      try {
        const made = order ?? (await this.find());
        if (made) await goes(withoutStock(made));
      } catch (failure) {
        const repeat = () => {
          if (this.canGoLater(this.unanswered?.order)) this.giveUp(goes, undefined, true).catch(() => {});
        };
        if (untilDone && !isRefusal(failure)) this.stopRepeating = clock.after(REPEAT_AFTER, repeat);
        throw failure;
      }
      this.unanswered = undefined;
    });
  }

  /**
   * Whether this order can still be cancelled or restored in the background. Once the sale is over, reserved units may have
   * been left to the order or released: then it has to stay as it is.
   */
  canGoLater(order?: Order): boolean {
    const isOver = this.app.orderService.request !== this;
    return !isOver || !order?.fiscalItems.some(({ inventory }) => inventory);
  }

  /** Waits for the work before: an order that is being cancelled must not be used again, nor the other way round. */
  private inTurn<T>(work: () => Promise<T>): Promise<T> {
    const result = this.turn.then(work);
    this.turn = result.catch(() => {});
    return result;
  }

  /** Updates the order to what the sale is by now. If its status has changed since it was made, it is left alone. */
  private async bringUpToDate(earlier: Order, order: Order): Promise<Order> {
    if (earlier.status !== this.unanswered?.order.status) return earlier;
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

/** The order without its reservations: cancelling it would release stock that the sale still needs. */
function withoutStock(order: Order): Order {
  return { ...order, fiscalItems: order.fiscalItems.map(({ inventory, ...line }) => line) };
}
