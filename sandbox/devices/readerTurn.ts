import type {
  EFTCallbackRequest,
  EFTCallbackResponse,
  EFTTransactionResult,
  TefOperation,
} from "../../src/platform/tef";
import type { CardPayment } from "./cardNetwork";
import { resultOf } from "./cardResults";
import type { SimulatedReader } from "./simulatedReader";

type Request = Omit<EFTCallbackRequest, "action">;

/** One call of the app, from the reader's side. */
export class ReaderTurn {
  readonly parameters: Partial<Record<string, string>>;
  /** What the app said to each request. */
  readonly answers: EFTCallbackResponse[] = [];
  isOver = false;
  hear: (response: EFTCallbackResponse) => void = () => {};
  isAsking = false;

  constructor(
    readonly reader: SimulatedReader,
    readonly operation: "executeTransaction" | "confirmTransaction" | "undoTransaction",
    parameters: string,
    private readonly onResult: Parameters<TefOperation>[0],
    private readonly onFailure: Parameters<TefOperation>[1],
  ) {
    const pairs = parameters.split(";").map((pair) => pair.split("="));
    this.parameters = Object.fromEntries(pairs.map(([key, ...value]) => [key, value.join("=")]));
  }

  get cents(): number {
    return Number(this.parameters.ValorTransacao);
  }

  ask(request: Request): Promise<EFTCallbackResponse> {
    return new Promise((resolve) => {
      this.isAsking = true;
      this.hear = (response) => {
        this.isAsking = false;
        this.answers.push(response);
        resolve(response);
      };
      this.onResult({ action: "InputCallback", ...request });
    });
  }

  async show(mensagem: string): Promise<void> {
    await this.ask({ function: "displayTerminal", mensagem });
  }

  async isCancelled(): Promise<boolean> {
    return (await this.ask({ function: "operacaoCancelada" })).resultado === "1";
  }

  wait(ms: number): Promise<void> {
    return new Promise((go) => this.reader.clock.after(ms, go));
  }

  /** The customer is charged from here on, also when the app is gone. */
  async approve(more: EFTTransactionResult = {}, payment: Partial<CardPayment> = {}): Promise<void> {
    const { CupomFiscal: coupon = "", CodigoTransacao: type = "", NumeroParcelas } = this.parameters;
    const approved = await this.reader.network.approve({ coupon, type, cents: this.cents, ...payment });
    this.finish({ ...resultOf(approved, NumeroParcelas), ...more });
  }

  finish(result: EFTTransactionResult = {}): void {
    this.isOver = true;
    this.onResult(result);
  }

  refuse(MensagemErro: string, CodigoRetornoFuncao = 1): void {
    this.isOver = true;
    this.onFailure({ MensagemErro, CodigoRetornoFuncao });
  }
}
