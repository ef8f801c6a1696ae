import type { App } from "../../app";
import type { ShowroomingInfo } from "../../cart/SaleCart";
import type { SaleInfo } from "../../catalog/SaleInfo";
import type { CustomerAddress } from "../../customer/CartCustomer";
import type { Visit } from "../../shell/Visit";
import { showFreight } from "./showrooming";

interface Params {
  currentItem: SaleInfo;
}

/** Asks how the customer gets the first product that he doesn't take along. All others of the sale go the same way. */
export class ShowroomingZipcodeCtrl {
  constructor(
    readonly app: App,
    private readonly visit: Visit,
    private readonly params: Params,
  ) {
    const { info } = this;
    if (info.searchOption === "customer_address" && !this.addresses.length) info.searchOption = undefined;
    info.searchOption ??= "zipcode";
  }

  get info(): ShowroomingInfo {
    return this.app.cartService.cart.showroomingInfo;
  }

  /** The addresses to which the customer has had products delivered. */
  get addresses(): CustomerAddress[] {
    return this.app.cartService.cart.customer?.deliveryAddresses ?? [];
  }

  get zipCode(): string {
    return this.app.cartService.cart.deliveryAddress.zipCode ?? "";
  }
  set zipCode(zipCode: string) {
    this.app.cartService.cart.deliveryAddress.zipCode = zipCode;
  }

  get canSearch(): boolean {
    return this.zipCode.length === 8;
  }

  async selectCustomerAddress(address: CustomerAddress): Promise<void> {
    const { alertService, cartService } = this.app;
    const { zipCode } = address;
    if (!zipCode) return void alertService.error("Endereço de entrega não possui um CEP válido!");
    const question = `Utilizar o endereço de CEP '${zipCode}' como o de entrega?`;
    if (!(await this.visit.here(alertService.confirm(question)))) return;
    // This is a copy, so that changes for this sale don't change the customer's address.
    cartService.cart.deliveryAddress = { ...address };
    await this.doSearchFreight();
  }

  async doSearchFreight(): Promise<void> {
    const { cart } = this.app.cartService;
    const { currentItem } = this.params;
    const { searchOption } = this.info;
    if (searchOption === "pickup_in_store") cart.deliveryAddress = {};
    else if (searchOption === "zipcode") cart.deliveryAddress = { zipCode: this.zipCode };
    const { productDescription: name } = currentItem;
    await showFreight(this.app, this.visit, currentItem, {
      waiting: `Consultando lojas disponíveis para retirada do produto '${name}'...`,
      delivery: (written) => [
        `Consultando opções de entrega para o CEP ${written}...`,
        `Nenhuma opção de entrega disponível para o produto: '${name}', no CEP: ${written}.`,
      ],
    });
  }
}
