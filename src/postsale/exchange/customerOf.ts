import type { App } from "../../app";
import type { CartCustomer } from "../../customer/CartCustomer";
import type { DocumentEntry } from "../../foundation/entries/DocumentEntry";
import { messageOf } from "../../foundation/failures";
import type { Visit } from "../../shell/Visit";

/** Finds the customer with this document. Customers whom the back office doesn't know can exchange goods, too. */
export async function customerOf(
  app: App,
  visit: Visit,
  { text: document, type: documentType }: DocumentEntry,
): Promise<CartCustomer> {
  const { busy, customerService, logService } = app;
  const search = busy.during("Consultando cliente...", customerService.searchByType(document, documentType));
  try {
    const [found] = await visit.here(search);
    if (found) return whoIs(found);
  } catch (failure) {
    logService.warn(`Não foi possível consultar ${documentType} [${document}]: ${messageOf(failure, "")}`);
  }
  return { document, documentType };
}

/** The fields of a customer that an exchange needs. */
export function whoIs({
  address,
  customerId,
  document,
  documentType = "CPF",
  email,
  name,
}: CartCustomer): CartCustomer {
  return { customerId, document, documentType, email, name, address };
}
