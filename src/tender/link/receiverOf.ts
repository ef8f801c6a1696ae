import type { CartCustomer } from "../../customer/CartCustomer";
import { withCountryCode } from "../../foundation/MessagingService";

/** The customer who pays through a link. His phone number gets the country code, which the back office needs. */
export function receiverOf(customer: CartCustomer): CartCustomer {
  const { phoneNumber = "" } = customer;
  return /\d/.test(phoneNumber) ? { ...customer, phoneNumber: withCountryCode(phoneNumber) } : customer;
}
