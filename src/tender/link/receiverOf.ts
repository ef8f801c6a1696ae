import type { CartCustomer } from "../../customer/CartCustomer";

/** Whoever pays through a link, with his phone as the back office wants it. */
export function receiverOf(customer: CartCustomer): CartCustomer {
  const digits = customer.phoneNumber?.replace(/\D/g, "");
  if (!digits) return customer;
  return { ...customer, phoneNumber: digits.startsWith("55") ? digits : `55${digits}` };
}
