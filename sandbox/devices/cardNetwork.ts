import type { Fetch } from "../../src/platform/browser/fetchWire";
import type { Clock } from "../../src/platform/clock";
import type { BookCall } from "../backOffice/Books";
import { standIn } from "./standIn";

/** What the card server knows of a payment, beside what stands in the books. */
export interface CardPayment {
  number: string;
  /** The number of the sale that it was made for. */
  coupon: string;
  type: string;
  /** Below zero for money that was given back. */
  cents: number;
  state: "open" | "confirmed" | "undone";
  /** The payment that it gives back. */
  reverses?: string;
}

/** Where cards are approved, far from the app and its device. */
export class CardNetwork {
  constructor(
    /** In order. */
    readonly payments: CardPayment[],
    private readonly clock: Clock,
    private readonly fetch: Fetch,
  ) {}

  async approve(payment: Omit<CardPayment, "number" | "state">): Promise<CardPayment> {
    // Numbers that no earlier day has seen, and that count on where time stands still.
    const last = Number(this.payments.slice(-1)[0]?.number ?? 0);
    const number = String(Math.max(last + 1, Math.floor(this.clock.now().getTime() / 1000) % 1e9));
    const approved: CardPayment = { ...payment, number, state: "open" };
    this.payments.push(approved);
    await this.write("authorise", approved);
    return approved;
  }

  /**
   * Whether there was anything to confirm or undo. Some servers settle a sale as a whole: there its first open payment
   * stands for all of them, and without a number everything that is open is meant.
   */
  async settle(what: "confirm" | "undo", number: string | undefined, bySale: boolean): Promise<boolean> {
    const open = this.payments.filter(({ state }) => state === "open");
    const named = this.payments.find((payment) => payment.number === number);
    const ofSale = open.filter(({ coupon }) => coupon === named?.coupon);
    const meant = !number ? open : bySale && named === ofSale[0] ? ofSale : named ? [named] : [];
    for (const payment of meant) {
      payment.state = what === "confirm" ? "confirmed" : "undone";
      await this.write(what, payment);
    }
    return meant.length > 0;
  }

  /** A payment that was made and not given back yet. */
  reversible(number: string | undefined): CardPayment | undefined {
    const isReversed = this.payments.some(({ reverses, state }) => reverses === number && state !== "undone");
    const payment = this.payments.find((each) => each.number === number && each.state === "confirmed");
    return isReversed ? undefined : payment;
  }

  private async write(what: BookCall["what"], { number: id, cents }: CardPayment): Promise<void> {
    const call: BookCall = { what, provider: "card", id, value: cents / 100 };
    await this.fetch(standIn("books"), { method: "POST", body: JSON.stringify(call) });
  }
}
