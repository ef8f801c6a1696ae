import type { CartCtrl } from "../CartCtrl";

/**
 * Tells the customer by SMS or WhatsApp that his order is ready. When a message fails, the operator may enter another
 * number. Returns whether a message was sent.
 */
export async function processCustomerWarnMessage(
  this: CartCtrl,
  phone: string | undefined,
): Promise<boolean> {
  const { alertService, configService } = this.app;
  const { message, sender_id } = configService.config.sms_info.order_ready;
  const send = sender_id && message ? sendSms : sendWhatsapp;
  if (!phone) await this.visit.here(alertService.warn("Cliente não possui telefone no cadastro."));
  let number = phone || (await askMessageNumberConfirmation(this));
  while (number !== undefined) {
    if (await send(this, number)) return true;
    number = await askMessageNumberConfirmation(this, number);
  }
  return false;
}

function askMessageNumberConfirmation({ app, visit }: CartCtrl, number?: string) {
  const title = "Mensagem para o cliente";
  return visit.here(app.alertService.prompt(title, "(00) 00000-0000", "tel", "Telefone do cliente", number));
}

async function sendSms(ctrl: CartCtrl, number: string): Promise<boolean> {
  const { configService, logService, platform, smsService } = ctrl.app;
  const { message, sender_id } = configService.config.sms_info.order_ready;
  const { companyNumber, terminalNumber } = ctrl.cart;
  if (!smsService.isSmsNumberValid(number)) return refuse(ctrl, number);
  const to = smsService.getFinalSmsNumber(number);
  logService.info(`Enviando SMS para o número: '${to}'...`);
  const id = `${companyNumber}-${terminalNumber}-${platform.clock.now().getTime()}`;
  return attempt(ctrl, number, `Enviando SMS para '${number}'...`, async () => {
    const answer = await smsService.sendSms(sender_id, to, message, id);
    return smsService.isSmsSent(answer) ? undefined : smsService.getSmsResponseMessage(answer);
  });
}

async function sendWhatsapp(ctrl: CartCtrl, number: string): Promise<boolean> {
  const { logService, messagingService } = ctrl.app;
  const { customer, orderNumber, totalValue } = ctrl.cart;
  if (!messagingService.isPhoneNumberValid(number)) return refuse(ctrl, number);
  logService.info(`Enviando whatsapp para o número: '${number}'...`);
  const greeting = customer?.name ? `Olá, ${customer.name}` : "Olá";
  const text = `${greeting}. Seu Pedido '${orderNumber}' no valor de R$${totalValue} foi processado pela loja!`;
  return attempt(ctrl, number, `Enviando mensagem para '${number}'...`, async () => {
    await messagingService.sendWhatsApp(undefined, number, text);
    return undefined;
  });
}

async function refuse({ app, visit }: CartCtrl, number: string): Promise<false> {
  await visit.here(app.alertService.warn(`Telefone inválido: ${number}`));
  return false;
}

/** Sends the message and shows why it failed. `send` returns the reason, or undefined when the message was accepted. */
async function attempt(
  { app, visit }: CartCtrl,
  number: string,
  waiting: string,
  send: () => Promise<string | undefined>,
): Promise<boolean> {
  const { alertService, busy } = app;
  const unsent = `Não foi possível enviar mensagem para o número '${number}'`;
  try {
    const refusal = await visit.here(busy.during(waiting, send()));
    if (refusal === undefined) return true;
    await visit.here(alertService.error(`${unsent}. Resposta: (${refusal}).`));
  } catch (failure) {
    await visit.here(alertService.restError(failure, `${unsent}!`));
  }
  return false;
}
