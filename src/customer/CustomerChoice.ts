import type { App } from "../app";
import type { CustomerItem } from "../widgets/ItemList";
import type { CartCustomer } from "./CartCustomer";
import { noPreferences } from "./form/MarketingConsent";

/** A popup in which the operator chooses one of several customers. */
export class CustomerChoice {
  readonly items: (CustomerItem & { customer: CartCustomer })[];

  constructor(
    private readonly app: App,
    customers: CartCustomer[],
  ) {
    if (app.configService.config.business.show_marketing_fields === true)
      for (const customer of customers) customer.marketingPreferences ??= { ...noPreferences };
    this.items = customers.map((customer) => ({ name: customer.name, email: customer.email, customer }));
  }

  /** Returns the chosen customer; nothing when the operator cancels. */
  ask(): Promise<CartCustomer | undefined> {
    const { alertService, popups } = this.app;
    const select = () => {
      const chosen = this.items.find(({ selected }) => selected);
      if (chosen) return { answer: chosen.customer };
      alertService.error("Nenhum cliente selecionado");
      return undefined;
    };
    return popups.show<CartCustomer>({
      title: "Selecione o cliente",
      view: "views/partials/customerlist",
      ctrl: this,
      buttons: [
        { text: "Cancelar", cancel: true },
        { text: "Selecionar", main: true, onTap: select },
      ],
    });
  }

  choose(chosen: CustomerItem): void {
    for (const item of this.items) item.selected = item === chosen;
  }
}
