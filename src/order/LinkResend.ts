import type { App } from "../app";
import { localNumber } from "../customer/personFields";
import { messageMeans } from "../tender/link/messageMeans";
import { linkPayment } from "./linkRules";
import type { Order, OrderPayment } from "./Order";

/** In milliseconds: how long the operator reads that the message was sent. */
const PAUSE = 2000;

/** Sends the payment link of an order to its customer once more. */
export class LinkResend {
  readonly means: string[];
  mean: string;
  /** Digits only. */
  phone: string;
  private readonly link: OrderPayment;

  constructor(
    private readonly app: App,
    private readonly order: Order,
  ) {
    const means = messageMeans(app);
    this.means = means.length ? means : ["WHATSAPP"];
    this.mean = this.means[0] ?? "";
    this.link = linkPayment(order) ?? { paymentValue: 0 };
    this.phone = localNumber(this.link.customer?.phoneNumber || order.customer?.address?.phone);
  }

  /** Asks for the phone number. Returns false when the operator cancels. */
  async ask(): Promise<boolean> {
    const { alertService, messagingService, popups } = this.app;
    const confirm = () => {
      if (messagingService.isPhoneNumberValid(this.phone)) return { answer: true };
      alertService.error("Telefone inválido");
      return undefined;
    };
    const answer = await popups.show<boolean>({
      title: "Telefone",
      subtitle: "Informe o Telefone para envio do Link de Pagamento",
      view: "views/order/linkreceiver",
      ctrl: this,
      buttons: [
        { text: "Cancelar", cancel: true },
        { text: "Confirmar", main: true, onTap: confirm },
      ],
    });
    return answer === true;
  }

  async send(): Promise<void> {
    const { busy, messagingService, paymentLinkService, platform } = this.app;
    const { customer = {}, fiscalItems, nonFiscalItems = [], orderDate, storeNumber = "" } = this.order;
    let doing = "Consultando Link de Pagamento...";
    await busy.during(
      () => doing,
      async () => {
        const link = await paymentLinkService.verifyPaymentLink(`${this.link.paymentAuthorizationNSU}`);
        if (link.urlPaymentStatus === "INACTIVE" || link.urlPaymentStatus === "EXPIRED")
          throw new Error(
            "O link de pagamento não está mais ativo. Use 'Recriar link Pagamento' para enviar outro.",
          );
        doing = "Recuperando mensagem...";
        const { message, messageContentParameters, messageContentType } =
          await paymentLinkService.buildMessage({
            paymentUrl: link.checkoutUrl,
            totalValue: Number(this.link.paymentValue),
            storeNumber,
            orderDate,
            customer,
            fiscalItems,
            nonFiscalItems,
            messageType: "CHECKOUT",
            messageProtocol: this.mean,
          });
        doing = "Enviando mensagem...";
        const content = [message, messageContentType, messageContentParameters] as const;
        if (this.mean === "SMS") await messagingService.sendSms(undefined, this.phone, ...content);
        else await messagingService.sendWhatsApp(undefined, this.phone, ...content);
        doing = "Mensagem enviada com sucesso";
        await new Promise<void>((read) => void platform.clock.after(PAUSE, read));
      },
    );
  }
}
