import type { App } from "../app";
import { isoDay } from "../foundation/days";
import { isNothingLeft, mayHaveHappened } from "../foundation/failures";
import { MathUtils } from "../foundation/MathUtils";
import { formatMoney } from "../foundation/money";
import { StoredRecord } from "../foundation/StoredRecord";
import { marked } from "../shell/text";

/** A payment that goes back to the customer, with all that the operator needs to finish the return. */
export interface GivenPayment {
  name: string;
  /** In reais. */
  value: number;
  /** The sale that it has paid: "venda 512 de 10/03/2027, PDV 7". */
  sale: string;
  operation: "devolução" | "anulação";
  /** The day of the sale: "2027-03-10". */
  day: string;
}

interface Given extends GivenPayment {
  /** "asked": the provider may have done it. */
  state: "asked" | "done";
  /** The operator has read about it at a sign-in. */
  isTold?: true;
}

/** Thrown when it is certain that nothing went back. */
export class NotGivenBack extends Error {}

/**
 * Payments that went back to customers and can't be charged again, while the customers still have the goods. They are
 * stored on the device, so that nobody gets his money twice, and no return stays half done because a payment "was given
 * back already".
 */
export class GivenBack {
  private readonly store: StoredRecord<Record<string, Given>>;

  constructor(private readonly app: App) {
    this.store = new StoredRecord(
      app,
      "givenBack",
      (stored) => typeof stored === "object" && stored !== null,
    );
  }

  /**
   * Asks the provider to give the payment back, unless that is done. Stores it first; when the device can't store it,
   * this fails and nobody is asked.
   */
  async giveBack(payment: GivenPayment, tell: () => Promise<void>): Promise<void> {
    const all = await this.load();
    const { name } = payment;
    const before = all[name];
    if (before?.state === "done") return;
    const given: Given = { ...payment, state: "asked" };
    all[name] = given;
    await this.store
      .save(() => all)
      .catch((failure) => {
        if (before) all[name] = before;
        else delete all[name];
        throw failure;
      });
    try {
      await tell();
    } catch (failure) {
      const isKnown = failure instanceof NotGivenBack;
      const isDoubtful = !isKnown && (before !== undefined || mayHaveHappened(failure));
      if (!isDoubtful) await this.forget([name]);
      if (!isDoubtful || !isNothingLeft(failure)) throw failure;
    }
    given.state = "done";
    await this.store.save(() => all).catch(() => {});
  }

  /** The state of this payment; nothing when it was never given back. */
  async stateOf(payment: string): Promise<Given["state"] | undefined> {
    return (await this.load())[payment]?.state;
  }

  /** Whether any of these payments went back, or may have. */
  async knows(payments: string[]): Promise<boolean> {
    const all = await this.load();
    return payments.some((payment) => payment in all);
  }

  /** The notice for the operator about payments that went back, in the form of `marked`. Nothing when there are none. */
  async noticeOf(payments: string[]): Promise<string | undefined> {
    const all = await this.load();
    return this.noticeAbout(payments.flatMap((payment) => all[payment] ?? []));
  }

  /** Tells the operator, once, of returns that ended half way: their customers have both money and goods. */
  async tellOpen(): Promise<void> {
    const { alertService, userService } = this.app;
    const all = await this.load().catch((): Record<string, Given> => ({}));
    if (!userService.isAuthenticated()) return;
    const untold = Object.values(all).filter(({ isTold }) => !isTold);
    for (const sale of new Set(untold.map((each) => each.sale))) {
      const ofSale = Object.values(all).filter((each) => each.sale === sale);
      const notice = this.noticeAbout(ofSale) ?? "";
      if (!(await alertService.isWarningRead(marked(notice)))) return;
      for (const each of ofSale) each.isTold = true;
      await this.store.save(() => all).catch(() => {});
    }
  }

  /** Forgets these payments, because the goods are back, too. Never fails. */
  async forget(payments: string[]): Promise<void> {
    const all = await this.load().catch((): Record<string, Given> => ({}));
    const known = payments.filter((payment) => payment in all);
    for (const payment of known) delete all[payment];
    if (known.length) await this.store.save(() => all).catch(() => {});
  }

  private noticeAbout(payments: Given[]): string | undefined {
    return noticeOf(payments, isoDay(this.app.platform.clock.now()));
  }

  private load(): Promise<Record<string, Given>> {
    return this.store.loadOnce({});
  }
}

function noticeOf(payments: Given[], today: string): string | undefined {
  const [first] = payments;
  if (!first) return undefined;
  const { day, operation, sale } = first;
  const amountOf = (state: Given["state"]) => {
    const given = payments.filter((each) => each.state === state);
    const value = given.reduce((sum, each) => MathUtils.add(sum, each.value), 0);
    return given.length > 0 && `<b>${formatMoney(value)}</b>`;
  };
  const [sure, perhaps] = [amountOf("done"), amountOf("asked")];
  const back = sure
    ? `Já voltou ao cliente: ${sure}${perhaps ? `, e talvez ${perhaps},` : ""}`
    : `Talvez já tenha voltado ao cliente: ${perhaps}`;
  const advice =
    operation === "anulação" && day !== today
      ? "A anulação só é possível no dia da venda: faça a devolução, neste terminal ou no PDV."
      : `Conclua a ${operation} neste terminal.`;
  return `${back} da ${sale}.<br>${advice}`;
}
