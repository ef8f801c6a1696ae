import type { App } from "../../app";
import { isNothingLeft, mayHaveHappened } from "../../foundation/failures";
import { formatMoney } from "../../foundation/money";
import { inTime, within } from "../../platform/clock";
import { type Text, text } from "../../shell/text";
import { cardKinds } from "./cardKinds";
import { isCard, isCountedOn, isMarked, type PaymentQueue } from "./PaymentQueue";
import { type PaymentKind, type PaymentQueueEntry, status } from "./PaymentQueueEntry";
import { REFUSED } from "./undone";

/** Nothing waits longer for a provider; a late answer still counts. */
const ANSWER_LIMIT = 120000;

/** Tells the providers what has become of their payments. */
export class Settlement {
  /** By name. A stored payment whose kind is missing here stays in the queue. */
  kinds: Record<string, PaymentKind>;
  /** Those whose provider is just being told, or will be before anything else is done with them. */
  readonly inProgress = new Set<PaymentQueueEntry>();
  private readonly calls = new Map<PaymentQueueEntry, Promise<void>>();
  /** Where the queue is being worked off: a provider that is slow holds up no card. */
  private readonly lanes = new Set<string>();
  private lastCardCall: Promise<unknown> = Promise.resolve();
  /** Those about which the operator is just being told. */
  private readonly told = new Set<PaymentQueueEntry>();

  constructor(
    private readonly app: App,
    private readonly queue: PaymentQueue,
  ) {
    this.kinds = cardKinds(app);
  }

  /** To be undone: card payments at once, also when nobody is signed in, insurances too, and the others by the tick. */
  async giveUp(entries: PaymentQueueEntry[]): Promise<void> {
    for (const entry of entries) entry.status = status.MUST_UNDO;
    await this.queue.save();
    if (entries.some(isCard)) void this.workOff("cards", isCard);
    if (entries.some(({ priority }) => priority < 0)) this.tick();
  }

  /** Works off what is marked: cards at any time, the others while an operator is signed in. */
  tick(): void {
    void this.workOff("cards", isCard);
    if (this.app.userService.isAuthenticated()) void this.workOff("others", (entry) => !isCard(entry));
  }

  /** Fails when the provider refuses or is silent; a late yes counts too. */
  confirm(entry: PaymentQueueEntry): Promise<void> {
    const confirmed = this.tell(entry, "confirm").then(() => this.queue.remove(entry));
    return inTime(this.app.platform.clock, ANSWER_LIMIT, confirmed);
  }

  /** The same for an undo, which is repeated after a failure. */
  async undo(entry: PaymentQueueEntry): Promise<void> {
    entry.status = status.MUST_UNDO;
    await this.queue.save();
    // Another call may have been under way for it.
    if (!this.queue.entries.includes(entry)) return;
    const undone = this.tell(entry, "undo").then(() => this.end(entry));
    await inTime(this.app.platform.clock, ANSWER_LIMIT, undone);
  }

  /** Tells the operator of payments that nobody can undo from here. Once he has read it, they are his. */
  tellUncertain(): void {
    const left = this.queue.entries.filter(
      (entry) => entry.status === status.UNCERTAIN && !this.told.has(entry),
    );
    const toCancel = left.filter((entry) => this.kinds[entry.type]?.byHand && !hasNoData(entry));
    if (toCancel.length) void this.tellOperator(toCancel);
    for (const entry of left) if (!toCancel.includes(entry)) void this.tellOperator([entry]);
  }

  /** One after another, each once. What fails waits for the next time. */
  private async workOff(lane: string, isIn: (entry: PaymentQueueEntry) => boolean): Promise<void> {
    if (this.lanes.has(lane)) return;
    this.lanes.add(lane);
    const tried = new Set<PaymentQueueEntry>();
    const isWaiting = (entry: PaymentQueueEntry) => isMarked(entry) && !this.inProgress.has(entry);
    const next = () => {
      const left = this.queue.entries.filter((entry) => isWaiting(entry) && isIn(entry) && !tried.has(entry));
      const newestFirst = left.reverse();
      // Without a number the reader undoes whatever it has left: after all others.
      return newestFirst.find((entry) => !hasNoData(entry)) ?? newestFirst[0];
    };
    for (let entry = next(); entry; entry = next()) {
      tried.add(entry);
      await this.process(entry);
    }
    this.lanes.delete(lane);
    this.tellIfSignedIn();
  }

  /** Never fails, and never lasts longer than the limit; an entry that is still unanswered then stays in progress. */
  private async process(entry: PaymentQueueEntry): Promise<void> {
    const { logService, platform } = this.app;
    logService.info(`processing payment, ${about(entry)}`);
    if (entry.status === status.MUST_UNDO && !this.canUndo(entry)) {
      entry.status = status.UNCERTAIN;
      this.tellIfSignedIn();
      return this.queue.save();
    }
    this.inProgress.add(entry);
    const answered = this.tell(entry, entry.status === status.MUST_CONFIRM ? "confirm" : "undo")
      .then(() => this.end(entry))
      .catch((failure) => logService.error(failure))
      .finally(() => this.inProgress.delete(entry));
    await within(platform.clock, ANSWER_LIMIT, answered);
  }

  /** Its provider has agreed; what is left to do by hand then is the operator's. */
  private end(entry: PaymentQueueEntry): Promise<void> {
    if (entry.status !== status.MUST_UNDO || !this.kinds[entry.type]?.byHand) return this.queue.remove(entry);
    entry.status = status.UNCERTAIN;
    return this.queue.save();
  }

  private tellIfSignedIn(): void {
    if (this.app.userService.isAuthenticated()) this.tellUncertain();
  }

  /** An undo of whatever is left open would take with it what its sale still counts on. */
  private canUndo(entry: PaymentQueueEntry): boolean {
    const kind = this.kinds[entry.type];
    // One that is missing here may join at the next sign-in.
    if (!kind || !hasNoData(entry)) return true;
    const isInTheWay = (other: PaymentQueueEntry) => other.type === entry.type && isCountedOn(other);
    const undoesLast = this.whereTaken(entry, () => kind.undoesLast?.() === true);
    return undoesLast && !this.queue.entries.some(isInTheWay);
  }

  /** Begins it at the card server that took the payment: the settings may name another by now. */
  private whereTaken<T>({ cardServer }: PaymentQueueEntry, begin: () => T): T {
    const { config } = this.app.configService;
    const { tefserver } = config;
    if (cardServer) config.tefserver = cardServer;
    try {
      return begin();
    } finally {
      config.tefserver = tefserver;
    }
  }

  /** Succeeds when the provider has agreed. Whoever comes while it is being told gets that answer, unless it is late. */
  private tell(entry: PaymentQueueEntry, operation: "confirm" | "undo"): Promise<void> {
    const underWay = this.calls.get(entry);
    if (underWay) {
      this.app.logService.error(`payment ${about(entry)} is already processing`);
      return underWay;
    }
    const call = this.call(entry, operation);
    this.calls.set(entry, call);
    void inTime(this.app.platform.clock, ANSWER_LIMIT, call)
      .catch((failure) => {
        entry._mayBeSettled ||= mayHaveHappened(failure);
      })
      .then(() => this.calls.delete(entry));
    return call;
  }

  private async call(entry: PaymentQueueEntry, operation: "confirm" | "undo"): Promise<void> {
    const { logService, platform } = this.app;
    const kind = this.kinds[entry.type];
    if (!kind) throw new Error(`no handler for payment type = ${entry.type} registered`);
    if (isCard(entry)) await this.lastCardCall;
    logService.info(`${operation === "undo" ? "undoing" : "confirming"} payment, ${about(entry)}`);
    let isRefused = false;
    try {
      const answer = this.whereTaken(entry, () =>
        kind[operation](entry.data[operation], entry.provider, entry.nsu),
      );
      if (isCard(entry)) this.lastCardCall = within(platform.clock, ANSWER_LIMIT, answer);
      isRefused = (await answer) === REFUSED;
    } catch (failure) {
      if (!entry._mayBeSettled || !isNothingLeft(failure)) {
        logService.info(`failed to process payment, ${about(entry)}`);
        throw failure;
      }
      isRefused = true;
    }
    if (isRefused && platform.clock.now().getTime() < (entry._latestArrival ?? 0))
      throw new Error(`not granted yet, ${about(entry)}`);
    logService.info(`successfully processed payment, ${about(entry)}`);
  }

  private async tellOperator(entries: PaymentQueueEntry[]): Promise<void> {
    const { logService, popups } = this.app;
    const message = this.noticeOf(entries);
    logService.warn(`${message}`);
    for (const entry of entries) this.told.add(entry);
    // Closed from outside, it was not read.
    const buttons = [{ text: "OK", main: true, answer: true }];
    const isRead = await popups.show({ title: "Aviso", message, buttons });
    for (const entry of entries) {
      this.told.delete(entry);
      if (isRead) await this.queue.remove(entry);
    }
  }

  /** About one that may have been granted, or about all that the operator himself gives back. */
  private noticeOf(entries: PaymentQueueEntry[]): Text {
    const [{ data, type }] = entries as [PaymentQueueEntry];
    const { byHand, name = "cartão", spent } = this.kinds[type] ?? {};
    const amounts = entries.map(({ value }) => formatMoney(value)).join(" + ");
    const isApproved = data.confirm !== undefined;
    if (byHand && isApproved)
      return text`Efetuar o(s) cancelamento(s) do pagamento(s) em ${byHand}.<br>Valor a cancelar: <b>${amounts}</b>`;
    if (spent && isApproved) return `${spent} de ${amounts} já foi usado: peça o cancelamento à operadora.`;
    const toFindOut = byHand
      ? `Se ela foi aprovada, cancele-a em ${byHand}.`
      : "Confira com a operadora se ela foi aprovada.";
    const advice = isApproved ? "Ela já estava aprovada: peça o cancelamento à operadora." : toFindOut;
    return `Uma operação com ${name} de ${amounts} foi interrompida. ${advice}`;
  }
}

function hasNoData({ data }: PaymentQueueEntry): boolean {
  return data.undo === undefined || data.undo === null;
}

function about({ type, value, nsu }: PaymentQueueEntry): string {
  return `type = ${type}, value = ${value}, nsu = ${nsu}`;
}
