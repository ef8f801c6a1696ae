import { beforeEach, expect, test } from "vitest";
import { tokenOf } from "../../sandbox/backOffice/integrity";
import { settled } from "../../sandbox/devices/handClock";
import { World } from "../../sandbox/world";
import type { App } from "../app";
import { Attachment, MailRequest } from "./MailService";

let world: World;
let app: App;
beforeEach(() => {
  world = new World("Android");
  app = world.app;
  void world.store.set("id_token", tokenOf("operador"));
  const { config } = app.configService;
  Object.assign(config, { storeNumber: "0012", terminalNumber: 7 });
  config.quorwebservices = { host: "retaguarda", port: 8443, secure: true };
});

/** The calls that the back office received and accepted. */
async function received(): Promise<[path: string, body: unknown][]> {
  await settled();
  const answer = await world.backOffice.fetch(new Request("http://retaguarda/sandbox/journal"));
  const calls: { path: string; body: unknown; status: number }[] = await answer.json();
  return calls.filter(({ status }) => status === 200).map(({ path, body }) => [path, body]);
}

test.each<[string, (app: App) => Promise<unknown>, string, unknown]>([
  [
    "an e-mail with the fiscal document",
    ({ mailService }) =>
      mailService.send({
        type: MailRequest.TYPES.NFCE,
        docURL: "https://sefaz/1",
        terminalNumber: "007",
        docDate: new Date("2027-03-10T17:00:00Z"),
        attachmentContent: [new Attachment("JVBERi0=", "cupom.pdf")],
        destinations: ["ana@exemplo.com"],
      }),
    "/v1/email/send",
    {
      type: "nfce",
      url: "https://sefaz/1",
      serie: "007",
      date: "2027-03-10T14:00:00-03:00",
      attachmentContent: [{ content: "JVBERi0=", mimeType: "application/pdf", fileName: "cupom.pdf" }],
      destinations: ["ana@exemplo.com"],
    },
  ],
  [
    "an SMS",
    ({ messagingService }) => messagingService.sendSms("loja", "(11) 98765-4321", "Olá", null as never),
    "/v1/messaging/sms",
    { from: "loja", to: "5511987654321", contents: [{ type: "text", text: "Olá" }] },
  ],
  [
    "a WhatsApp template, to the area that is numbered like the country",
    ({ messagingService }) =>
      messagingService.sendWhatsApp(undefined, "55 98765-4321", "link1", "external_template", { a: 1 }),
    "/v1/messaging/whatsapp",
    {
      to: "5555987654321",
      contents: [{ type: "external_template", templateId: "link1", parameters: { a: 1 } }],
    },
  ],
  [
    "a notice of an order",
    ({ smsService }) => smsService.sendSms("loja", "+5511987654321", "Pronto", "1-7-99"),
    "/v1/sms/send",
    { from: "loja", to: "+5511987654321", msg: "Pronto", id: "1-7-99" },
  ],
  [
    "a start",
    ({ auditService }) => auditService.appStarted(),
    "/app-started",
    { platform: "ANDROID", originSystem: "NERVA_TOLMO" },
  ],
  [
    "an expired session",
    (app) => {
      app.userService.currentUser = { username: "operador" };
      app.fields.ipAddress = "192.168.0.17";
      return app.auditService.expiredSession();
    },
    "/expired-session",
    { username: "operador", ipAddress: "192.168.0.17", storeNumber: "0012", terminalNumber: 7 },
  ],
  [
    "a metric",
    ({ telemetryService }) => telemetryService.trackMetric({ metricName: "login_usuario" }),
    "/v1/telemetry/track-metric",
    { metricName: "login_usuario" },
  ],
  ["a question whether it is there", ({ nfceService }) => nfceService.status(), "/status", null],
  [
    "a question whether its orders are there",
    ({ orderService }) => orderService.status(),
    "/v1/orders/status",
    null,
  ],
  [
    "a sale that doesn't count",
    ({ nfceService }) => nfceService.cancel({ nsu: 100 }),
    "/v1/salesintegration/cancel",
    { nsu: 100 },
  ],
  [
    "an insured sale that needs a ticket",
    ({ insuranceService }) =>
      insuranceService.getTicketText({
        salePayments: [{ installments: [{ paymentSequence: 2 }, { paymentSequence: "1" }] }],
      } as never),
    "/v1/insurance/get-ticket-text",
    {
      sale: { salePayments: [{ installments: [{ paymentSequence: "1" }, { paymentSequence: 2 }] }] },
      appInfo: { name: "Nerva Tolmo", version: "dev" },
    },
  ],
])("the back office receives %s", async (_what, send, path, body) => {
  await send(app);
  expect(await received()).toEqual([[`/quor-webservices${path}`, body]]);
});

test.each([
  ["11987654321", true],
  ["(11) 98765-4321", true],
  ["987654321", true],
  ["5511987654321", true],
  ["1211987654321", false],
  ["10987654321", false],
  ["8765432", false],
  ["55119876543210", false],
  ["11999912345", false],
  ["999912345", false],
  [undefined, false],
])("a phone number that can be written to: %s %s", (number, valid) => {
  // A trailing ";" in the setting leaves an empty prefix, which forbids nothing.
  app.configService.config.business.unallowed_phone_numbers = ["9999", ""];
  expect(app.messagingService.isPhoneNumberValid(number)).toBe(valid);
});

test.each<
  [
    what: string,
    channels: string[],
    customer: { email?: string; address?: { phone?: string } },
    outcome: string[] | "failed",
    errors: string[],
    contentType?: string,
  ]
>([
  [
    "one channel is enough",
    ["WHATSAPP", "E-MAIL"],
    { email: "ana@exemplo.com" },
    ["/v1/email/send"],
    ["ERROR WHATSAPP: Cliente sem informação de telefone. Link não pode ser enviado."],
  ],
  [
    "all channels at once",
    ["WHATSAPP", "SMS", "FAX"],
    { address: { phone: "11987654321" } },
    ["/v1/messaging/whatsapp", "/v1/messaging/sms"],
    [],
  ],
  [
    "no channel works",
    ["SMS", "E-MAIL"],
    {},
    "failed",
    [
      "ERROR SMS: Cliente sem informação de telefone. Link não pode ser enviado.",
      "ERROR E-Mail: Cliente sem informação de e-mail. Link não pode ser enviado.",
    ],
  ],
  ["no channel is known", ["FAX"], { email: "ana@exemplo.com" }, "failed", []],
  [
    "an e-mail can't hold a template",
    ["E-MAIL"],
    { email: "ana@exemplo.com" },
    "failed",
    ["ERROR E-Mail: Modelos de mensagem não podem ser enviados por e-mail."],
    "external_template",
  ],
])("a message to a customer: %s", async (_case, channels, customer, outcome, errors, contentType) => {
  const records: string[] = [];
  app.logService.add({ log: (level, message) => records.push(`${level} ${message}`) });
  app.configService.config.business.payment_link_send_methods = channels;

  const sent = app.messagingService.sendMessageToClient(customer, "https://pague/1", undefined, contentType);
  const result = await sent.then(received, () => "failed");
  const paths = Array.isArray(result)
    ? result.map(([path]) => path.replace("/quor-webservices", ""))
    : result;
  expect(paths).toEqual(outcome);
  expect(records).toEqual(errors);
});

test("what became of an SMS", () => {
  const { smsService } = app;
  expect(["00", "03", "04", undefined].map((statusCode) => smsService.isSmsSent({ statusCode }))).toEqual([
    true,
    true,
    false,
    false,
  ]);
  expect(smsService.getSmsResponseMessage({ statusCode: "04", statusDescription: "Recusado" })).toBe(
    "04 - Recusado",
  );
  expect(smsService.getSmsResponseMessage({ statusCode: "04" })).toBe("Erro desconhecido!");
  expect(["119876543", "1198765432"].map((number) => smsService.isSmsNumberValid(number))).toEqual([
    false,
    true,
  ]);
  expect(smsService.getFinalSmsNumber("11 98765")).toBe("+5511 98765");
  expect(smsService.getFinalSmsNumber("+5511")).toBe("+5511");
});
