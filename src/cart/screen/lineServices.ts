import { messageOf } from "../../foundation/failures";
import { formatMoney } from "../../foundation/money";
import { marked } from "../../shell/text";
import type { CartCtrl } from "../CartCtrl";
import type { CartItem } from "../CartItem";
import type { NonFiscalItem } from "../SaleCart";

/** Whether the operator can add warranties and insurances to the product, or change those that it has. */
export function offersServices(this: CartCtrl, { serviceItemsAvailable }: CartItem): boolean {
  const isOffered = this.business.additional_services === true && serviceItemsAvailable === true;
  return isOffered && !this.app.cartService.isOnlyPacked();
}

/** Shows the warranties and insurances of the product. */
export async function additionalServices(this: CartCtrl, { nonFiscalItems = [] }: CartItem): Promise<void> {
  const services = nonFiscalItems.map(({ automationCode, description, value, warrantyPeriod }) => ({
    name: `${description} + ${warrantyPeriod} Meses`,
    code: automationCode,
    value: formatMoney(value),
  }));
  const lines = [{ field: "name" }, { title: "Cód.:", field: "code" }, { field: "value" }];
  await this.app.alertService.showAlertList("Serviços", services, lines);
}

/** Opens the choice of warranties and insurances for the product, if there are any. */
export async function updateAdditionalServices(this: CartCtrl, line: CartItem): Promise<void> {
  const { alertService, busy, serviceSaleService, utilService } = this.app;
  // Without this setting the operator can't change the quantity of a line, so he isn't asked to.
  if (this.business.item_multiplication_enabled === true && line.displayQuantity > 1)
    return void alertService.info(
      "Cada garantia vale para uma unidade. Deixe só uma neste item e adicione as outras depois.",
    );
  try {
    const search = serviceSaleService.fetchServices(line);
    const { services } = await this.visit.here(busy.during("Aguarde...", search));
    if (!services.length) return;
    const params = { item: line, services, updateAdditionalServices: true };
    await utilService.navigateWithoutHistory("calderine.servicesale", params);
  } catch (failure) {
    await alertService.warn(marked(messageOf(failure, "Não foi possível consultar os serviços.")));
  }
}

/** Removes a warranty or insurance. This changes the numbers by which campaigns name lines: discounts are sought again. */
export function deleteService(this: CartCtrl, line: CartItem, service: NonFiscalItem): void {
  const { automaticDiscounts, cartService } = this.app;
  void automaticDiscounts.change(() => {
    const others = line.nonFiscalItems?.filter((each) => each !== service);
    line.nonFiscalItems = others?.length ? others : undefined;
    cartService.updateCartTotalValue();
  });
}
