import type { App } from "../../app";
import type { ServiceItem } from "../../cart/SaleCart";
import type { Visit } from "../../shell/Visit";

export const PRODUCTS_IN_SALE =
  "Produtos fiscais já adicionados ao carrinho. Não é possível realizar recarga de cartão presente.";

/**
 * Asks a provider for services, and adds them to the sale. The cards hold the money at once: if the operator has left
 * meanwhile, it is given back.
 */
export async function addServices(
  { cartService, grantedServices, utilService }: App,
  visit: Visit,
  grant: () => Promise<ServiceItem[]>,
): Promise<void> {
  const { nsu } = cartService.cart;
  const services = await grant();
  if (!visit.ended) {
    for (const service of services) cartService.addServiceItem(service);
    return utilService.navigateWithoutHistory("calderine.cart");
  }
  for (const service of services) await grantedServices.giveBack(service, { nsu });
}
