import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";
import { eventFor } from "../paymentPlans";

/** The plans by which a customer may pay: the number of instalments, and their conditions. */
export function paymentPlans(routes: Routes, office: BackOffice): void {
  routes.post("/v1/paymentplan/search", (call) => {
    const { paymentMethod, paymentOperationType, paymentValue } = call.var.body;
    // Services get no discount.
    const isSale = paymentOperationType === "SALE";
    const offers = office.data.eventOffers
      .filter(({ methods }) => methods.includes(paymentMethod))
      .map((offer) => ({ ...offer, plans: offer.plans.filter(({ discount }) => isSale || !discount) }));
    const today = office.clock.now();
    const { planLimit: maxValue = paymentValue } = office.data.habits;
    const value = Math.min(paymentValue, maxValue);
    const events = offers.map((offer) => ({ ...eventFor(offer, value, today), maxValue }));
    return call.json({ paymentPlanEvents: events });
  });
}
