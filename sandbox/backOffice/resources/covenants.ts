import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";
import { numberOf, pay, settle } from "../payments";

/** Payments with the credit of a covenant's member. An attempt that comes again is known by the sale's number. */
export function covenants(routes: Routes, office: BackOffice): void {
  routes.post("/v1/covenant/auth", (call) => {
    const { covenantCode, cardNumber, nsu: saleNSU, paymentValue = "0.00" } = call.var.body;
    const covenant = office.data.covenants.find(({ code }) => code === covenantCode);
    if (!covenant) return refusal(call, 404, `Convênio ${covenantCode} não encontrado.`);
    const member = covenant.members.find((each) => each.cardNumber === cardNumber);
    if (!member) return refusal(call, 404, "Conveniado não encontrado.");

    const nsu = numberOf(office, "covenant", [saleNSU, cardNumber, paymentValue]);
    if (!pay(office, member, "covenant", nsu, Number(paymentValue)))
      return refusal(call, 402, "Crédito insuficiente.");
    return call.json({
      nsu,
      covenantCode,
      paymentAuthorizerBrandName: covenant.description,
      paymentVouchers: [`CONVÊNIO ${covenant.description}\nVALOR R$ ${paymentValue}`],
    });
  });

  for (const what of ["confirm", "undo"] as const)
    routes.post(`/v1/covenant/${what}`, (call) => settle(call, office, what, "covenant", call.var.body.nsu));
}
