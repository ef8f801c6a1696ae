import type { App } from "../../app";
import { messageOf } from "../../foundation/failures";
import type { HttpResponse } from "../../foundation/HttpService";
import { EXCHANGE_OPERATION } from "../../shell/permissions";
import { marked } from "../../shell/text";
import type { Visit } from "../../shell/Visit";
import { liveAlarms } from "../alarm/liveAlarms";
import { registerGoods } from "../closing";
import { showDocument, showTo } from "../showDocument";
import type { ReturnRequest, ReturnResult } from "../Transaction";
import { type ExchangeClosing, NOT_EXCHANGED, refuseIfPaidBack } from "./closing";
import type { ExchangeParams } from "./exchange";
import { exchangeRequests } from "./exchangeRequests";

/** Asks the back office to take the products back as soon as it opens, and gives the customer his voucher. */
export class ExchangeTransactionRequestCtrl {
  /** The current step, as the operator reads it. */
  message: string | undefined;
  /** The voucher exists, but its document could not be shown. */
  isHidden = false;
  private answer: ReturnResult | undefined;

  constructor(
    readonly app: App,
    protected readonly visit: Visit,
    private readonly params: ExchangeParams,
  ) {
    // Locks the screen: an operator who left now would leave without the voucher.
    const lock = (isLocked: boolean) => app.events.emit("paymentInProgress", isLocked);
    lock(true);
    visit.onEnd(() => {
      lock(false);
      if (this.message) this.clearDisplay();
    });
    void this.exchange();
  }

  async showVoucher(): Promise<void> {
    const { answer, app, params } = this;
    const title = answer?.documentTitle || "Cupom_vale_troca";
    await showTo(app, params.customer, () => showDocument(app, answer, title));
  }

  /** Asks the back office whether it accepts the exchange. Returns the data to register. */
  protected async check(requests: ReturnRequest[]): Promise<ExchangeClosing> {
    this.displayMessage("Validando operação de troca...");
    await this.validate(requests);
    this.displayMessage("Realizando operação de troca...");
    return { requests, isBatch: true };
  }

  private async exchange(): Promise<void> {
    const { alertService, events, utilService } = this.app;
    this.logItems();
    try {
      const sales = (this.params.exchangeData?.items ?? []).flatMap(({ transaction }) => transaction ?? []);
      await this.visit.here(refuseIfPaidBack(this.app, sales));
      const checked = await this.visit.here(this.check(exchangeRequests(this.app, this.params)));
      const closing: ExchangeClosing = { ...checked, sale: sales[0] };
      this.answer = await this.visit.here(registerGoods(this.app, "exchanges", closing));
      this.displayMessage("VT gerado com sucesso!");
      await this.showVoucher();
      this.isHidden = true;
      // Unlocks the screen: when the document can't be shown, the operator goes on by the menu.
      events.emit("paymentInProgress", false);
    } catch (failure) {
      this.clearDisplay();
      const { alarmsOn } = this.params.exchangeData ?? {};
      const reason = messageOf(failure, NOT_EXCHANGED);
      const told = alarmsOn ? `${reason}<br>${liveAlarms(alarmsOn)}` : reason;
      await this.visit.here(alertService.error(marked(told)));
      await utilService.navigateBack();
    }
  }

  /** Ends once the back office accepts all requests. Fails without a reason when the operator gives up. */
  private async validate(requests: ReturnRequest[]): Promise<void> {
    const { userService } = this.app;
    let refused = requests;
    for (;;) {
      const refusals = await this.visit.here(this.refusalsOf(refused));
      if (!refusals.size) return;
      await this.askToAuthorise([...refusals.values()]);
      const permission = { id: EXCHANGE_OPERATION, description: "Operação de Troca" };
      const authorization = userService.requestExternalAuthorization([permission]);
      const code = await authorization.finally(() => this.clearDisplay());
      for (const request of requests)
        request.authorizations = { ...request.authorizations, [EXCHANGE_OPERATION]: code };
      refused = [...refusals.keys()];
      for (const request of refused) request.authorizer = { code };
    }
  }

  /** The requests that a supervisor may still allow, each with the reason why it was refused. */
  private async refusalsOf(requests: ReturnRequest[]): Promise<Map<ReturnRequest, string>> {
    const { transactionReturnService } = this.app;
    const answers = await Promise.allSettled(
      requests.map((request) => transactionReturnService.validateReturnRequest(request)),
    );
    const refusals = new Map<ReturnRequest, string>();
    for (const [place, request] of requests.entries()) {
      const answer = answers[place];
      if (answer?.status !== "rejected") continue;
      const failure: HttpResponse | undefined = answer.reason;
      if (failure?.status !== 403) throw failure;
      refusals.set(request, messageOf(failure, ""));
    }
    return refusals;
  }

  private async askToAuthorise(reasons: string[]): Promise<void> {
    const reason = [...new Set(reasons)].join(", ").trim() || "Operação não permitida.";
    const end = reason.endsWith(".") ? "" : ".";
    const question = marked(`Motivo: ${reason}${end} Deseja solicitar autorização?`);
    const answer = this.app.alertService.confirm(question, 0, "Operação não permitida", "Ok");
    if (!(await answer)) throw undefined;
  }

  private displayMessage(message: string): void {
    this.app.logService.info(`displayMessage: ${message}`);
    this.message = message;
  }
  private clearDisplay(): void {
    this.app.logService.info("clearDisplay");
    this.message = undefined;
  }

  private logItems(): void {
    const lines = (this.params.exchangeData?.items ?? []).map(({ item, transaction }) => {
      const { date, nsu, storeNumber, terminal } = transaction?.key ?? {};
      const sale = transaction ? `${[storeNumber, terminal, date, nsu].join("|")}\t` : "SEM CUPOM\t\t\t";
      return `\n\t [${sale}]: Produto ${item.productCode}-${item.epcTag ?? ""}`;
    });
    this.app.logService.info(`Itens para a troca:${lines.join("")}`);
  }
}
