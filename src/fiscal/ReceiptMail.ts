import type { App } from "../app";
import { EmailEntry, isEmail } from "../foundation/entries/EmailEntry";
import type { MailRequest } from "../foundation/MailService";
import { oneAtATime } from "../shell/oneAtATime";
import type { PopupHandle } from "../shell/Popups";

/** Stricter than a browser: the domain must have at least two parts. */
const ADDRESS =
  /[\w!#$%&'*+/=?^`{|}~-]+(\.[\w!#$%&'*+/=?^`{|}~-]+)*@([a-z\d]([a-z\d-]*[a-z\d])?\.)+[a-z\d]([a-z\d-]*[a-z\d])?/i;

/** What a screen changes in the window. */
export interface MailHabits {
  /** Sending also takes the address that is still being typed. There may be a name beside it. */
  addsTyped?: boolean;
  sending?: string;
  /** Called once the operator has read that the mail was sent. By default the window closes. */
  sent?(): void;
}

/**
 * The window that mails a sale's receipts to addresses that the operator enters. It doesn't open when there is nothing to
 * send: some documents come only in the printers' format.
 */
export class ReceiptMail {
  readonly entry: EmailEntry;
  private readonly window: PopupHandle<void> | undefined;
  private readonly alone = oneAtATime();

  constructor(
    private readonly app: App,
    /** The screen's own list, which keeps the changes made here. */
    readonly mails: string[],
    private readonly initSendRequest: () => MailRequest,
    private readonly habits: MailHabits = {},
  ) {
    this.entry = new EmailEntry(app);
    const { attachmentContent = [], docURL } = initSendRequest();
    if (!attachmentContent.length && !docURL) {
      void app.alertService.info("Este documento não pode ser enviado por e-mail, só impresso.");
      return;
    }
    this.window = app.popups.slideUp("views/receiptmail", this);
    app.screens.current?.visit.onEnd(() => this.close());
  }

  get canSend(): boolean {
    return this.habits.addsTyped === true || this.mails.length > 0;
  }

  close(): void {
    this.window?.close();
  }

  /** Adds the typed address. If it is refused, this settles when the operator has read why. */
  async add(): Promise<void> {
    const { alertService } = this.app;
    const address = this.entry.typed.trim();
    const isRight = ADDRESS.test(address) && (this.habits.addsTyped || isEmail(address));
    if (!isRight) await alertService.error("Endereço de email inválido!");
    else if (this.mails.includes(address)) await alertService.error("Endereço de email já inserido!");
    else {
      this.mails.push(address);
      this.entry.choose("");
    }
  }

  remove(address: string): void {
    const place = this.mails.indexOf(address);
    if (place >= 0) this.mails.splice(place, 1);
  }

  /** Sends the receipts. */
  send(): Promise<void> {
    return this.alone(() => this.sendToAll());
  }

  private async sendToAll(): Promise<void> {
    const { alertService, busy, logService, mailService, screens } = this.app;
    const { visit } = screens.current ?? {};
    const {
      addsTyped,
      sending = "Aguarde... Enviando comprovantes",
      sent = () => this.close(),
    } = this.habits;
    if (addsTyped && this.entry.typed) {
      logService.info("Adicionando e-mail informado no input à lista de destino");
      await this.add();
      // The session has ended, so nothing may be sent.
      if (visit?.ended) return;
    }
    if (!this.mails.length) {
      alertService.error("Informe ao menos um e-mail válido para o envio");
      return;
    }
    try {
      await busy.during(sending, async () => {
        const request = this.initSendRequest();
        request.destinations = this.mails;
        await mailService.send(request);
      });
    } catch (failure) {
      logService.error(failure);
      alertService.info("Ocorreu um erro ao tentar enviar comprovante por email!");
      return;
    }
    await alertService.info("Email enviado!");
    // The popup also closes when the session ends: then nothing may follow.
    if (!visit?.ended) sent();
  }
}
