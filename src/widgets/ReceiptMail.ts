import type { App } from "../app";
import type { MailRequest } from "../foundation/MailService";
import type { PopupHandle } from "../shell/Popups";
import { isEmail } from "./EmailEntry";

/** The window that sends a sale's receipts to whoever the operator names. */
export class ReceiptMail {
  typed = "";
  private readonly window: PopupHandle<void>;

  constructor(
    private readonly app: App,
    /** The screen's own list: it keeps what is added and removed here. */
    readonly mails: string[],
    private readonly initSendRequest: () => MailRequest,
  ) {
    this.window = app.popups.slideUp("views/receiptmail", this);
  }

  close(): void {
    this.window.close();
  }

  add(): void {
    const { alertService } = this.app;
    const address = this.typed.trim();
    // Stricter than a browser: a mail server needs a domain of two names at least.
    if (!isEmail(address) || !/[^.]@.+\./.test(address)) alertService.error("Endereço de email inválido!");
    else if (this.mails.includes(address)) alertService.error("Endereço de email já inserido!");
    else {
      this.mails.push(address);
      this.typed = "";
    }
  }

  remove(address: string): void {
    this.mails.splice(this.mails.indexOf(address), 1);
  }

  async send(): Promise<void> {
    const { alertService, busy, logService, mailService } = this.app;
    try {
      await busy.during("Aguarde... Enviando comprovantes", async () => {
        const request = this.initSendRequest();
        request.destinations = this.mails;
        await mailService.send(request);
      });
    } catch (failure) {
      logService.error(failure);
      alertService.info("Ocorreu um erro ao tentar enviar comprovante por email!");
      return;
    }
    alertService.info("Email enviado!");
    this.close();
  }
}
