import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";

/** Answers questions about cards. Payments by card go to the card network instead. */
export function cards(routes: Routes, office: BackOffice): void {
  routes.get("/v1/financial/virtualCardNumber/:document", (call) => {
    const document = call.req.param("document");
    const customer = office.data.customers.find((each) => each.document === document);
    if (!customer) return refusal(call, 404, "Cliente sem cartão virtual.");
    return call.json({ cardNumber: customer.cardNumber });
  });

  routes.post("/v1/company/info/ctf/similarityCheck", (call) => {
    const { code1, code2 } = call.var.body;
    return call.json({ result: code1 === code2 });
  });

  routes.post("/v1/payment/tefAuthorization", (call) =>
    call.json({ mideReferenceID: "MIDE-1", sefazNSU: "35001", fiscalIntegratorAuthModeOff: false }),
  );
  routes.post("/v1/payment/tefOnlineAuthConfirmation", (call) => call.json({}));
}
