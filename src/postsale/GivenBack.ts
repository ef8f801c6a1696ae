import type { App } from "../app";
import { isNothingLeft, mayHaveHappened } from "../foundation/failures";
import { MathUtils } from "../foundation/MathUtils";
import { formatMoney } from "../foundation/money";
import { StoredRecord } from "../foundation/StoredRecord";
import { marked } from "../shell/text";

/** A payment on its way back to the customer, and all that the operator needs to go on with it. */
export interface GivenPayment {
  name: string;
  /** Reais. */
  value: number;
  /** Of which it is a payment: "venda 512 de 10/03/2027, PDV 7". */
  sale: string;
  operation: "devolução" | "anulação";
}

interface Given extends Partial<GivenPayment> {
  /** "asked" may be done. */
  state: "asked" | "done";
  /** The operator has read of it at a sign-in. */
  isTold?: true;
}

/** By payment. Older versions have kept its state alone. */
type Stored = Record<string, Given | Given["state"]>;

/** Nothing went back: whoever says so knows it. */
export class NotGivenBack extends Error {}

/**
 * Payments that went back to customers, and can't be charged again, while the goods are still theirs. They outlive the app,
 * so that nobody gets his money twice, or is told for ever that it was given back already.
 */
export class GivenBack {
  private readonly store: StoredRecord<Stored>;
  private loading: Promise<Record<string, Given>> | undefined;

  constructor(private readonly app: App) {
    this.store = new StoredRecord(
      app,
      "givenBack",
      (stored) => typeof stored === "object" && stored !== null,
    );
  }

  /** Tells its provider, unless that is done. The device keeps it first; when it can't, nobody is told, and this fails. */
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

  /** Nothing: it was never asked for. */
  async stateOf(payment: string): Promise<Given["state"] | undefined> {
    return (await this.load())[payment]?.state;
  }

  /** Whether any of these went back, or may have. */
  async knows(payments: string[]): Promise<boolean> {
    const all = await this.load();
    return payments.some((payment) => payment in all);
  }

  /** What the operator reads of those that went back, in the form of `marked`. Nothing when there are none. */
  async noticeOf(payments: string[]): Promise<string | undefined> {
    const all = await this.load();
    return noticeOf(payments.flatMap((payment) => all[payment] ?? []));
  }

  /** Tells of returns that ended half way, once: their customers have money and goods. */
  async tellOpen(): Promise<void> {
    const { logService, popups, userService } = this.app;
    const all = await this.load().catch((): Record<string, Given> => ({}));
    if (!userService.isAuthenticated()) return;
    const untold = Object.values(all).filter(({ isTold, sale }) => sale && !isTold);
    for (const sale of new Set(untold.map((each) => each.sale))) {
      const ofSale = Object.values(all).filter((each) => each.sale === sale);
      const notice = noticeOf(ofSale) ?? "";
      logService.warn(notice);
      // Closed from outside, it was not read.
      const buttons = [{ text: "OK", main: true, answer: true }];
      if (!(await popups.show({ title: "Aviso", message: marked(notice), buttons }))) return;
      for (const each of ofSale) each.isTold = true;
      await this.store.save(() => all).catch(() => {});
    }
  }

  /** The goods are back, too. */
  async forget(payments: string[]): Promise<void> {
    const all = await this.load();
    const known = payments.filter((payment) => payment in all);
    for (const payment of known) delete all[payment];
    if (known.length) await this.store.save(() => all).catch(() => {});
  }

  private load(): Promise<Record<string, Given>> {
    const read = (kept: Stored = {}) =>
      Object.fromEntries(
        Object.entries(kept).map(([name, given]) => [
          name,
          typeof given === "string" ? { state: given } : given,
        ]),
      );
    this.loading ??= this.store.load().then(read);
    return this.loading;
  }
}

function noticeOf(payments: Given[]): string | undefined {
  const [first] = payments;
  if (!first) return undefined;
  const { operation = "devolução", sale = "venda" } = first;
  const amountOf = (state: Given["state"]) => {
    const given = payments.filter((each) => each.state === state);
    const value = given.reduce((sum, each) => MathUtils.add(sum, each.value), 0);
    return given.length > 0 && `<b>${value ? formatMoney(value) : "parte"}</b>`;
  };
  const [sure, perhaps] = [amountOf("done"), amountOf("asked")];
  const back = sure
    ? `Já voltou ao cliente: ${sure}${perhaps ? `, e talvez ${perhaps},` : ""}`
    : `Talvez já tenha voltado ao cliente: ${perhaps}`;
  return `${back} da ${sale}.<br>Conclua a ${operation} neste terminal.`;
}
