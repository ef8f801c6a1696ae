import { type Call, type Routes, refusal } from "../calls";

/** Messages to customers. They go nowhere; the journal has them. */
export function messages(routes: Routes): void {
  routes.post("/v1/email/send", (call) =>
    call.var.body.destinations?.length ? call.json({}) : refusal(call, 400, "E-mail sem destinatário."),
  );

  const toPhone = (call: Call) =>
    /^55\d{10,11}$/.test(call.var.body.to)
      ? call.json({})
      : refusal(call, 400, `Número de telefone inválido: ${call.var.body.to}`);
  routes.post("/v1/messaging/sms", toPhone);
  routes.post("/v1/messaging/whatsapp", toPhone);

  routes.post("/v1/sms/send", (call) => call.json({ statusCode: "00", statusDescription: "OK" }));
}
