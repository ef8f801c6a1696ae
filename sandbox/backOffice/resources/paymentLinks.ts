import type { BackOffice } from "../BackOffice";
import { type Call, type Routes, refusal } from "../calls";
import { followLink } from "../orders";
import { giveBack } from "../payments";
import { offer, offered, type PhonePayment } from "../phone";

const statuses = { open: "ACTIVE", paid: "USED", refused: "USED", expired: "EXPIRED", closed: "INACTIVE" };
const transactionStatuses: Partial<Record<PhonePayment["state"], string>> = {
  paid: "CAPTURED",
  refused: "NOT_AUTHORIZED",
};

export function paymentLinks(routes: Routes, office: BackOffice): void {
  const pageOf = (call: Call, { id }: PhonePayment) => new URL(`/sandbox/phone/${id}`, call.req.url).href;
  const unknown = (call: Call) => refusal(call, 404, "Link de pagamento não encontrado.");

  routes.post("/v1/paymentlink/checkout", (call) => {
    const { orderServerOrderNumber, paymentPlans, totalValue: value } = call.var.body;
    // A link for an order gets a new number here.
    const orderNumber = orderServerOrderNumber ? undefined : call.var.body.orderNumber;
    const { acceptedMethod = [], acceptedMethodsCombination = [] } = paymentPlans ?? {};
    const [methods = acceptedMethod.slice(0, 1)] = acceptedMethodsCombination;
    const id = orderNumber && { id: orderNumber };
    const link =
      offered(office, orderNumber) ??
      offer(office, { ...id, name: "Link de Pagamento", value, provider: "paymentlink", methods });
    const accessUrl = pageOf(call, link);
    const message = `Olá! Pague aqui a sua compra: ${accessUrl}`;
    return call.json({ accessUrl, message, messageContentType: "text", orderNumber: link.id });
  });
  routes.get("/v1/paymentlink/checkout", (call) => {
    const link = offered(office, call.req.query("orderNumber"));
    if (!link) return unknown(call);
    return call.json({ urlPaymentStatus: statuses[link.state], checkoutUrl: pageOf(call, link) });
  });
  routes.get("/v1/paymentlink/transaction", (call) => {
    const link = offered(office, call.req.query("orderNumber"));
    if (!link) return unknown(call);
    return call.json({
      transactionStatus: transactionStatuses[link.state] ?? "PENDING",
      orderNumber: link.id,
      requestId: `REQ-${link.id}`,
      transactions: link.state === "paid" ? transactionsOf(link) : [],
    });
  });

  routes.post("/v1/paymentlink/disable-checkout", (call) => {
    const link = offered(office, call.var.body.orderNumber);
    if (!link) return unknown(call);
    const answer = link.state === "paid" ? giveBack(call, office, "paymentlink", link.id) : call.json({});
    if (!answer.ok) return answer;
    link.state = "closed";
    followLink(office, link);
    return answer;
  });
  routes.post("/v1/paymentlink/undo-checkout", (call) => {
    const link = offered(office, call.var.body.orderNumber);
    if (!link) return unknown(call);
    office.data.books.write("undo", "paymentlink", link.id);
    link.state = "closed";
    followLink(office, link);
    return call.json({});
  });

  routes.post("/v1/paymentlink/build-message", (call) => {
    const message = `Olá! Pague aqui o seu pedido: ${call.var.body.paymentUrl}`;
    return call.json({ message, messageContentType: "text" });
  });
}

/** The payments behind a link. Two methods pay a half each. */
function transactionsOf({ id, methods = ["CREDIT_CARD"], value }: PhonePayment) {
  const half = Math.round((value * 100) / methods.length) / 100;
  return methods.map((method, place) => ({
    id: `${id}-${place + 1}`,
    type: method.replace("_CARD", ""),
    status: "CAPTURED",
    amount: place ? Math.round((value - half) * 100) / 100 : half,
    nsu: `${id}${place + 1}`.slice(-9),
    installments: 1,
    authorizerNsu: `9${place + 1}`,
    authorizationCode: "123456",
    authorizerName: "REDE EXEMPLO",
    authorizerCNPJ: "01425787000104",
    ...(method !== "PIX" && { card: { brandCard: "VISA", bin: "424242" } }),
    paymentProvider: { id: "PAGAR_ME" },
    paymentChannel: "LINK",
    customerPaymentVoucher: `LINK DE PAGAMENTO ${id}`,
  }));
}
