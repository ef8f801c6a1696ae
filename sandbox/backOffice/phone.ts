import { html } from "hono/html";
import type { BackOffice } from "./BackOffice";
import type { Routes } from "./calls";
import { followLink } from "./orders";

/** A payment on the customer's own phone: a QR code, or the page behind a link. */
export interface PhonePayment {
  id: string;
  name: string;
  /** Reais. */
  value: number;
  /** "closed": taken back by whoever offered it. */
  state: "open" | "paid" | "refused" | "expired" | "closed";
  /** The customer has scanned the code, or got the link. */
  isSeen: boolean;
  /** The provider whose book has the payment once it is paid. The card reader keeps its own. */
  provider?: string;
  /** The methods by which the page behind a link is paid. */
  methods?: string[];
}

/** The time until the customer answers, in milliseconds. */
const PAUSE = 3000;
/** The customer's answer by the cents of the amount. In all other cases he pays. */
const answers: Partial<Record<number, PhonePayment["state"]>> = { 51: "refused", 52: "open", 53: "expired" };

export function offer(
  { data }: BackOffice,
  fields: Pick<PhonePayment, "name" | "value"> & Partial<PhonePayment>,
): PhonePayment {
  const { payments } = data.phone;
  const payment: PhonePayment = { id: `${payments.length + 1}`, state: "open", isSeen: false, ...fields };
  payments.push(payment);
  return payment;
}

export function offered({ data }: BackOffice, id: unknown): PhonePayment | undefined {
  return data.phone.payments.find((payment) => payment.id === `${id}`);
}

/** Shows the payment on the phone. The customer answers by himself, unless somebody has taken his phone in hand. */
export function show(office: BackOffice, payment: PhonePayment): void {
  const { phone } = office.data;
  const cents = Math.round(payment.value * 100) % 100;
  payment.isSeen = true;
  office.clock.after(PAUSE, () => phone.isInHand || answer(office, payment, answers[cents] ?? "paid"));
}

/** Shows the payment whose page this message names. */
export function receiveMessage(office: BackOffice, text: string): void {
  const payment = offered(office, /\/sandbox\/phone\/(\w+)/.exec(text)?.[1]);
  if (payment) show(office, payment);
}

/** Answers an open payment. Any other one stays as it is. */
export function answer(office: BackOffice, payment: PhonePayment, state: PhonePayment["state"]): void {
  if (payment.state !== "open") return;
  const { id, provider, value } = payment;
  payment.state = state;
  if (state === "paid" && provider) office.data.books.write("authorise", provider, id, value);
  followLink(office, payment);
}

/** The calls by which testers use the phone, and the pages that it opens. */
export function phone(routes: Routes, office: BackOffice): void {
  routes.get("/sandbox/phone", (call) => call.json(office.data.phone));
  routes.put("/sandbox/phone", async (call) => {
    office.data.phone.isInHand = (await call.req.json()).isInHand === true;
    return call.json({});
  });
  // The card reader offers its QR code here.
  routes.post("/sandbox/phone", async (call) => {
    const payment = offer(office, await call.req.json());
    show(office, payment);
    return call.json(payment);
  });

  routes.get("/sandbox/phone/:id", (call) => call.html(pageOf(offered(office, call.req.param("id")))));
  routes.post("/sandbox/phone/:id", async (call) => {
    const payment = offered(office, call.req.param("id"));
    const { state } = await call.req.parseBody();
    if (payment) answer(office, payment, state as PhonePayment["state"]);
    return call.html(pageOf(payment));
  });
}

const endings = {
  paid: "Pago. Pode fechar esta página.",
  refused: "Pagamento recusado.",
  expired: "O prazo para pagar acabou.",
  closed: "Este pagamento foi cancelado pela loja.",
};

function pageOf(payment?: PhonePayment) {
  const { name = "Pagamento", value = 0, state = "closed" } = payment ?? {};
  const amount = value.toLocaleString("pt-BR", { style: "currency", currency: "BRL" });
  const content =
    state === "open"
      ? html`<form method="post"><button name="state" value="paid">Pagar</button>
          <button name="state" value="refused">Recusar</button></form>`
      : html`<p>${endings[state]}</p>`;
  return html`<!doctype html><html lang="pt-BR"><meta name="viewport" content="width=device-width"><title>${name}</title>
    <style>body, button { font: 1.25rem sans-serif; padding: 1rem }</style>
    <h1>${name}</h1><p>${amount}</p>${content}</html>`;
}
