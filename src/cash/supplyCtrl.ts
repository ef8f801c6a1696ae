import type { App } from "../app";
import { Printing } from "../fiscal/Printing";
import { type PrintableAnswer, type Receipt, receiptOfAnswer } from "../fiscal/receipts";
import { formatMoney } from "../foundation/money";
import { oneAtATime } from "../shell/oneAtATime";
import { CASH_FLOAT_ENTRY } from "../shell/permissions";
import { text } from "../shell/text";
import type { CurrentUser } from "../shell/UserService";
import type { Visit } from "../shell/Visit";

/** Registers money that is put into the operator's drawer, once for each visit. */
export class supplyCtrl {
  /** In reais. */
  supplyValue = 0;
  /** The receipt, once the money is entered. */
  printDocument: Receipt | undefined;
  private readonly printing: Printing;
  private readonly alone = oneAtATime();

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    this.printing = new Printing(app, visit, {
      noPrinters: "Não foi possível obter impressoras disponíveis!",
      done: (printer) => `Document impresso na impressora '${printer}'`,
    });
  }

  confirmar(): Promise<void> {
    const { alertService, userService } = this.app;
    const question = text`Confirmar o valor do suprimento?<br><b>Suprimento não confirmado não será efetuado .</b>`;
    return this.alone(async () => {
      const authoriser = await this.visit.here(userService.findAuthoriser(CASH_FLOAT_ENTRY));
      if (authoriser && (await this.visit.here(alertService.confirm(question)))) await this.enter(authoriser);
    });
  }

  get canPrint(): boolean {
    const { printing_enabled } = this.app.configService.config.business;
    return printing_enabled === true && (this.printDocument?.printContents.length ?? 0) > 0;
  }

  async onPrintDocument(): Promise<void> {
    const isPrinted = await this.printing.print(this.printDocument?.printContents ?? [], "Sair");
    if (isPrinted) await this.app.utilService.navigateToMainScreen();
  }

  private async enter(authoriser: CurrentUser): Promise<void> {
    const { alertService, busy, cartService, userService } = this.app;
    const { supplyValue } = this;
    const { nsu } = cartService.cart;
    let answer: PrintableAnswer;
    try {
      const entry = userService.getCashInFlow(supplyValue, authoriser);
      answer = await busy.during("Por favor, aguarde...", entry);
    } catch (failure) {
      alertService.restError(failure, "Não foi possível obter saldo do operador.");
      return;
    }
    // The entry has used up the cart's number. After another sign-in the cart has a new one, and maybe payments under it.
    if (cartService.cart.nsu === nsu) cartService.reloadNSU();
    if (this.visit.ended)
      return void alertService.info(`O suprimento de ${formatMoney(supplyValue)} foi registrado.`);
    this.printDocument = receiptOfAnswer(this.app, answer);
    if (this.printDocument.type !== "PDF")
      alertService.error("O suprimento foi registrado, mas não foi possível exibir o comprovante.");
  }
}
