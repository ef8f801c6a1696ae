import type { Fetch } from "../../src/platform/browser/fetchWire";
import type { Clock } from "../../src/platform/clock";
import type { BookCall } from "../backOffice/Books";
import { standIn } from "./standIn";

/** A payment as the card server knows it. The books know less. */
export interface CardPayment {
  number: string;
  /** The number of the sale that it has paid. */
  coupon: string;
  type: string;
  /** Negative for money that was given back. */
  cents: number;
  state: "open" | "confirmed" | "undone";
  /** The number of the payment that this one gives back. */
  reverses?: string;
}

/** The card server, which approves payments. It outlives the app and its device. */
export class CardNetwork {
  constructor(
    /** All payments, in order. */
    readonly payments: CardPayment[],
    private readonly clock: Clock,
    private readonly fetch: Fetch,
  ) {}

  async approve(payment: Omit<CardPayment, "number" | "state">): Promise<CardPayment> {
    // The numbers follow the clock, so that no earlier day has used them; while it stands still, they count on.
    const last = Number(this.payments.slice(-1)[0]?.number ?? 0);
    const number = String(Math.max(last + 1, Math.floor(this.clock.now().getTime() / 1000) % 1e9));
    const approved: CardPayment = { ...payment, number, state: "open" };
    this.payments.push(approved);
    await this.write("authorise", approved);
    return approved;
  }

  /**
   * Confirms or undoes payments, and returns whether there were any. Some servers settle a sale as a whole: there its
   * first open payment stands for all of them. Without a number everything that is open is settled.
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

  /** The payment with this number, if it is confirmed and was not given back yet. */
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
