import type { Fetch } from "../../src/platform/browser/fetchWire";
import type { Clock } from "../../src/platform/clock";
import type { EFTCallbackResponse, Tef, TefOperation } from "../../src/platform/tef";
import { CardNetwork, type CardPayment } from "./cardNetwork";
import type { Card } from "./cards";
import { CustomerPhone } from "./customerPhone";
import { playAlong, settle } from "./readerPlays";
import { ReaderTurn } from "./readerTurn";

/** The reader's part in one call of the app, to its end. */
export type Play = (turn: ReaderTurn) => Promise<unknown>;

/**
 * A card reader with its kit. Without instructions it lets the sale continue. A test tells it what comes next:
 *
 *     reader.plays.push(async (turn) => {
 *       const { stringRetorno } = await turn.ask({ function: "entraNumero", label: "CVV" });
 *       turn.refuse("CARTAO RECUSADO");
 *     });
 */
export class SimulatedReader implements Tef {
  readonly keeps = ["payments", "byHand"];
  /** The payments at the card server. They outlive the reader and the app. */
  payments: CardPayment[] = [];
  /** Instructions for the next transactions. */
  readonly plays: Play[] = [];
  /** Instructions for the next confirmations and undos. */
  readonly settlements: Play[] = [];
  display = "";
  /** Lets the reader wait until somebody offers a card, or says why there will be none. */
  byHand = false;
  wantsCard = false;
  offered: Card | string | undefined;
  providers = ["Auttar", "Quor", "SoftwareExpress"];
  readonly phone: CustomerPhone;
  /** The app's calls, each with its answers. */
  readonly turns: ReaderTurn[] = [];

  constructor(
    readonly clock: Clock,
    private readonly fetch: Fetch,
  ) {
    this.phone = new CustomerPhone(fetch);
  }

  get network(): CardNetwork {
    return new CardNetwork(this.payments, this.clock, this.fetch);
  }

  executeTransaction = this.operation("executeTransaction", () => this.plays.shift() ?? playAlong);
  confirmTransaction = this.operation("confirmTransaction", () => this.settlements.shift() ?? settle);
  undoTransaction = this.operation("undoTransaction", () => this.settlements.shift() ?? settle);

  isProviderSupported(provider: string): boolean {
    return this.providers.includes(provider);
  }

  sendCallbackResponse(response: EFTCallbackResponse): void {
    const turn = this.turns.find(({ isAsking }) => isAsking);
    if (!turn) throw new Error(`Nobody has asked for the answer ${JSON.stringify(response)}`);
    turn.hear(response);
  }

  private operation(name: ReaderTurn["operation"], next: () => Play): TefOperation {
    return (onResult, onFailure, parameters) => {
      if (this.turns.some(({ operation, isOver }) => operation === "executeTransaction" && !isOver))
        throw new Error("A transaction is running already");
      const turn = new ReaderTurn(this, name, parameters, onResult, onFailure);
      this.turns.push(turn);
      void next()(turn);
    };
  }
}
