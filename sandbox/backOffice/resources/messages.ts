import type { BackOffice } from "../BackOffice";
import { type Call, type Routes, refusal } from "../calls";
import { receiveMessage } from "../phone";

/** Messages to customers. Nothing is sent: e-mails are kept here, and all others are in the journal. */
export function messages(routes: Routes, office: BackOffice): void {
  routes.post("/v1/email/send", (call) => {
    if (!call.var.body.destinations?.length) return refusal(call, 400, "E-mail sem destinatário.");
    office.data.mails.push(call.var.body);
    receiveMessage(office, call.var.body.bodyData?.text ?? "");
    return call.json({});
  });

  const toPhone = (call: Call) => {
    const { contents, to } = call.var.body;
    if (!/^55\d{10,11}$/.test(to)) return refusal(call, 400, `Número de telefone inválido: ${to}`);
    receiveMessage(office, contents[0].text ?? "");
    return call.json({});
  };
  routes.post("/v1/messaging/sms", toPhone);
  routes.post("/v1/messaging/whatsapp", toPhone);

  routes.post("/v1/sms/send", (call) => call.json({ statusCode: "00", statusDescription: "OK" }));
}
