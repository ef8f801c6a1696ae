import type { Fetch } from "../../src/platform/browser/fetchWire";
import type { Clock } from "../../src/platform/clock";
import type { EFTCallbackResponse, Tef, TefOperation } from "../../src/platform/tef";
import { CardNetwork, type CardPayment } from "./cardNetwork";
import type { Card } from "./cards";
import { CustomerPhone } from "./customerPhone";
import { playAlong, settle } from "./readerPlays";
import { ReaderTurn } from "./readerTurn";

/** What the reader does from a call of the app to its end. */
export type Play = (turn: ReaderTurn) => Promise<unknown>;

/**
 * A card reader with its kit. By itself it plays along; a test tells what comes next instead:
 *
 *     reader.plays.push(async (turn) => {
 *       const { stringRetorno } = await turn.ask({ function: "entraNumero", label: "CVV" });
 *       turn.refuse("CARTAO RECUSADO");
 *     });
 */
export class SimulatedReader implements Tef {
  readonly keeps = ["payments", "byHand"];
  /** At the card server, whatever becomes of the reader and the app. */
  payments: CardPayment[] = [];
  /** For the next transactions. */
  readonly plays: Play[] = [];
  /** For the next payments that are confirmed or undone. */
  readonly settlements: Play[] = [];
  display = "";
  /** A card is waited for until somebody offers it, or says why there will be none. */
  byHand = false;
  wantsCard = false;
  offered: Card | string | undefined;
  providers = ["Auttar", "Quor", "SoftwareExpress"];
  readonly phone: CustomerPhone;
  /** What the app has asked for, and what it answered. */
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
