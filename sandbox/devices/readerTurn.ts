import type {
  EFTCallbackRequest,
  EFTCallbackResponse,
  EFTTransactionResult,
  TefOperation,
} from "../../src/platform/tef";
import type { CardPayment } from "./cardNetwork";
import { resultOf } from "./cardResults";
import { bankCard } from "./cards";
import type { SimulatedReader } from "./simulatedReader";

type Request = Omit<EFTCallbackRequest, "action">;

/** The questions for a card that can't be read. */
const typedFields: Request[] = [
  { function: "entraNumero", label: "Número do cartão", iMinimoDigitos: 13, iMaximoDigitos: 19 },
  { function: "entraDataValidade", label: "Validade (MMAA)" },
  { function: "entraCodigoSeguranca", label: "Código de segurança", tamanhoMax: 4 },
];

/** One call of the app, from the reader's side. */
export class ReaderTurn {
  readonly parameters: Partial<Record<string, string>>;
  /** The app's answers to the requests. */
  readonly answers: EFTCallbackResponse[] = [];
  /** The customer's card. */
  card = bankCard;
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
      if (request.mensagem) this.reader.display = request.mensagem;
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

  /** Waits for the customer's card. Returns the reason when there will be none. */
  async takeCard(): Promise<string | undefined> {
    const { reader } = this;
    reader.offered = undefined;
    reader.wantsCard = true;
    do {
      await this.wait(1000);
      if (await this.isCancelled()) reader.offered = "OPERACAO CANCELADA";
    } while (reader.byHand && !reader.offered);
    reader.wantsCard = false;
    if (typeof reader.offered === "string") return reader.offered;
    this.card = reader.offered ?? this.card;
    if (this.card.isTyped) for (const field of typedFields) await this.ask(field);
    return undefined;
  }

  /** Asks how many instalments there are, if the app has said only that the store finances them. */
  async askForInstalments(): Promise<void> {
    const { parameters } = this;
    if (parameters.TipoFinanciamento !== "2" || parameters.NumeroParcelas) return;
    const asked = {
      function: "entraNumero",
      label: "Número de parcelas",
      iMinimoDigitos: 1,
      iMaximoDigitos: 2,
    };
    parameters.NumeroParcelas = (await this.ask(asked)).stringRetorno;
  }

  /** Approves the payment. From here on the customer is charged, even if the app is gone. */
  async approve(more: EFTTransactionResult = {}, payment: Partial<CardPayment> = {}): Promise<void> {
    const { CupomFiscal: coupon = "", CodigoTransacao: type = "", NumeroParcelas } = this.parameters;
    const approved = await this.reader.network.approve({ coupon, type, cents: this.cents, ...payment });
    this.reader.display = "TRANSACAO APROVADA";
    this.finish({ ...resultOf(approved, NumeroParcelas, this.card), ...more });
  }

  finish(result: EFTTransactionResult = {}): void {
    this.end();
    this.onResult(result);
  }

  refuse(MensagemErro: string, CodigoRetornoFuncao = 1): void {
    this.reader.display = MensagemErro;
    this.end();
    this.onFailure({ MensagemErro, CodigoRetornoFuncao });
  }

  /** Ends the turn: open questions need no answer any more. */
  private end(): void {
    this.isOver = true;
    this.isAsking = false;
  }
}
