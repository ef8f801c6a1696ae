import type { CartCustomer } from "../../customer/CartCustomer";
import { withCountryCode } from "../../foundation/MessagingService";

/** Whoever pays through a link, with his phone as the back office wants it. */
export function receiverOf(customer: CartCustomer): CartCustomer {
  const { phoneNumber = "" } = customer;
  return /\d/.test(phoneNumber) ? { ...customer, phoneNumber: withCountryCode(phoneNumber) } : customer;
}
