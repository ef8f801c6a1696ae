import type { App } from "../app";
import { phoneDigits } from "./documents";

/** The receiver of a message. Each channel needs one of these fields. */
interface MessageReceiver {
  email?: string;
  address?: { phone?: string };
}

/** An optional country code, an optional area code, and the subscriber's number. */
const BRAZILIAN_PHONE =
  /^(?:(?:55)?(?:[14689][1-9]|2[12478]|3[1-578]|5[1345]|7[134579]))?(?<subscriber>\d{8,9})$/;

/**
 * `contentType` is "text" by default. For an "external_template", `message` names a template that the provider keeps.
 */
type Content = [message: string, contentType?: string, contentParameters?: unknown];

/** Writes to customers by SMS, WhatsApp and e-mail. */
export class MessagingService {
  private address?: string;

  constructor(private readonly app: App) {}

  sendSms(from: string | undefined, to: string, ...content: Content): Promise<unknown> {
    return this.post("sms", from, to, content);
  }

  sendWhatsApp(from: string | undefined, to: string, ...content: Content): Promise<unknown> {
    return this.post("whatsapp", from, to, content);
  }

  isPhoneNumberValid(number: string | undefined, country = "BRA"): boolean {
    if (country !== "BRA") {
      this.app.logService.warn(`Country '${country}' não mapeado para tratamento de telefones`);
      return false;
    }
    const subscriber = BRAZILIAN_PHONE.exec((number ?? "").replace(/\D/g, ""))?.groups?.subscriber;
    const forbidden = this.app.configService.config.business.unallowed_phone_numbers;
    return subscriber !== undefined && !forbidden.some((prefix) => prefix && subscriber.startsWith(prefix));
  }

  /** Sends the message on all configured channels at once. Succeeds when one of them does; fails when none does. */
  sendMessageToClient(
    customer: MessageReceiver,
    message: string,
    subject = "Olá!",
    contentType?: string,
    contentParameters?: unknown,
  ): Promise<unknown> {
    const { configService, logService, mailService } = this.app;
    const { email, address } = customer;
    const phone = address?.phone;
    const start = (channel: string): Promise<unknown> | undefined => {
      switch (channel) {
        case "WHATSAPP":
          if (!phone) return missing("WHATSAPP", "telefone");
          return this.sendWhatsApp(undefined, phone, message, contentType, contentParameters);
        case "SMS":
          if (!phone) return missing("SMS", "telefone");
          return this.sendSms(undefined, phone, message, contentType, contentParameters);
        case "E-MAIL":
          if (!email) return missing("E-Mail", "e-mail");
          // For a template, `message` is only its name: the e-mail would have no link.
          if (contentType === "external_template")
            return Promise.reject("E-Mail: Modelos de mensagem não podem ser enviados por e-mail.");
          return mailService.send({
            type: "generic",
            subject,
            destinations: [email],
            bodyData: { text: message },
          });
      }
    };
    const sent = configService.config.business.payment_link_send_methods.flatMap(
      (channel) => start(channel) ?? [],
    );
    for (const each of sent) each.catch((failure) => logService.error(failure));
    return Promise.any(sent);
  }

  private post(
    channel: "sms" | "whatsapp",
    from: string | undefined,
    to: string,
    [message, contentType, parameters]: Content,
  ): Promise<unknown> {
    const { httpService } = this.app;
    // Callers may also pass null.
    const type = contentType || "text";
    // The first message sets the address until the app restarts.
    this.address ??= `${httpService.backOffice}/v1/messaging`;
    const content = {
      type,
      parameters,
      text: type === "text" ? message : undefined,
      templateId: type === "external_template" ? message : undefined,
    };
    const body = { from, to: withCountryCode(to), contents: [content] };
    return httpService.send("POST", `${this.address}/${channel}`, null, body);
  }
}

function missing(channel: string, what: string): Promise<never> {
  return Promise.reject(`${channel}: Cliente sem informação de ${what}. Link não pode ser enviado.`);
}

/**
 * Adds the country code. A local number of the area 55 begins with the same digits: only its length shows that the code
 * is missing.
 */
export function withCountryCode(number: string): string {
  const digits = phoneDigits(number);
  return /^55\d{10,11}$/.test(digits) ? digits : `55${digits}`;
}
