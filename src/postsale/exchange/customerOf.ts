import type { App } from "../../app";
import type { CartCustomer } from "../../customer/CartCustomer";
import { messageOf } from "../../foundation/failures";
import type { Visit } from "../../shell/Visit";

/** Who has this CPF. Somebody whom the back office does not know can exchange as well. */
export async function customerOf(app: App, visit: Visit, document: string): Promise<CartCustomer> {
  const { busy, customerService, logService } = app;
  const search = busy.during("Consultando cliente...", customerService.searchByType(document, "CPF"));
  try {
    const [found] = await visit.here(search);
    if (found) return whoIs(found);
  } catch (failure) {
    logService.warn(`Não foi possível consultar CPF [${document}]: ${messageOf(failure, "")}`);
  }
  return { document, documentType: "CPF" };
}

/** Of what is known of a customer, an exchange needs no more. */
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
