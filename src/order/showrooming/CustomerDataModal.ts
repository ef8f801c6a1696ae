import type { App } from "../../app";
import type { CustomerAddress } from "../../customer/CartCustomer";
import { addressFields, localNumber, type PersonField, phone, trimmed } from "../../customer/personFields";
import { EmailEntry } from "../../foundation/entries/EmailEntry";
import { messageOf } from "../../foundation/failures";
import { removeEmptyAttributes } from "../../foundation/values";
import type { PopupHandle } from "../../shell/Popups";
import { marked } from "../../shell/text";
import type { Visit } from "../../shell/Visit";

const noAddress: CustomerAddress = {
  addressName: "",
  addressNumber: "",
  addressComplement: "",
  neighborhood: "",
  state: "",
  city: "",
  cityCode: "",
};

/** The fields that a search by postal code fills. */
const toldFields = ["addressName", "neighborhood", "state", "city"] as const;

/** A house number may have letters, or be "S/N" when the house has none. */
const houseNumber: PersonField = { name: "addressNumber", label: "Número", rule: /./, maxLength: 9 };

/** Required fields have a star. Empty ones are not marked as wrong: the operator reads what is missing when he confirms. */
const fields = [phone, ...addressFields.filter(({ name }) => name !== "cityCode")]
  .map((field) => (field.name === houseNumber.name ? houseNumber : field))
  .map((field): PersonField => {
    const isNeeded = !field.rule.test("");
    const rule = { test: (text: string) => text === "" || field.rule.test(text) };
    return { ...field, label: isNeeded ? `${field.label}*` : field.label, rule };
  });

/** The window that asks for the address of a delivery or, for a pickup, the customer's own. */
export class CustomerDataModal {
  readonly email: EmailEntry;
  private address: CustomerAddress;
  private locked: string[] = [];
  private window?: PopupHandle<CustomerAddress>;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    readonly isPickup: boolean,
  ) {
    const { customer, deliveryAddress } = app.cartService.cart;
    this.email = new EmailEntry(app, customer?.email);
    this.address = { ...(isPickup ? customer?.address : deliveryAddress) };
  }

  /** Returns the confirmed address, or undefined when the operator closes the window. */
  async open(): Promise<CustomerAddress | undefined> {
    await this.complete();
    this.lock();
    this.window = this.app.popups.slideUp("views/showrooming/customerdata", this);
    this.visit.onEnd(() => this.closeModal());
    const address = await this.window;
    const { customer } = this.app.cartService.cart;
    if (customer && !this.email.isWrong) customer.email = this.email.defaultEmail;
    return address;
  }

  get phoneField(): PersonField[] {
    return fields.slice(0, 1);
  }

  get addressFields(): PersonField[] {
    return fields.slice(1);
  }

  textOf({ name }: PersonField): string {
    return String(this.address[name as keyof CustomerAddress] ?? "");
  }

  change({ name }: PersonField, text: string): void {
    this.address[name as keyof CustomerAddress] = text;
    if (name === "zipCode") void this.findAddress(text);
  }

  /** Whether the field can't be changed. The freight of a delivery was calculated for its postal code. */
  isLocked({ name }: PersonField): boolean {
    return name === "zipCode" ? !this.isPickup : this.locked.includes(name);
  }

  confirmCustomerData(): void {
    const { alertService, freightService, logService } = this.app;
    const address: CustomerAddress = trimmed(this.address);
    if (!phone.rule.test(address.phone ?? ""))
      return void alertService.warn("Por favor, preencha o celular do cliente.");
    const missing = freightService.validateDeliveryAddress(address);
    if (missing) return void alertService.warn(missing);
    logService.info(this.isPickup ? "Pickup válido!" : "Endereço válido!");
    this.window?.close(address);
  }

  closeModal(): void {
    this.window?.close();
  }

  /** Fills empty fields with the address of the postal code and with the customer's data. */
  private async complete(): Promise<void> {
    const { alertService, busy, cartService, configService, customerService } = this.app;
    const { zipCode } = this.address;
    const isWhole = [...toldFields, "cityCode" as const].every((name) => this.address[name]);
    let told: CustomerAddress = {};
    try {
      if (configService.config.business.address_service_provider && !isWhole && zipCode)
        told = await this.visit.here(
          busy.during("Consultando endereço...", customerService.getAddress(zipCode)),
        );
    } catch (failure) {
      return await this.visit.here(alertService.restError(failure, "Falha ao consultar CEP"));
    }
    const own = cartService.cart.customer?.address ?? {};
    const isHome = own.zipCode === zipCode && !this.address.addressNumber;
    const { addressComplement, addressNumber } = isHome ? own : noAddress;
    this.address = {
      ...noAddress,
      ...removeEmptyAttributes({ ...told, addressNumber, addressComplement }),
      ...removeEmptyAttributes(this.address),
      phone: localNumber(this.address.phone || own.phone),
    };
  }

  private async findAddress(zipCode: string): Promise<void> {
    const { alertService, busy, customerService, logService } = this.app;
    if (!zipCode) {
      Object.assign(this.address, noAddress);
      this.locked = [];
    }
    if (zipCode.length !== 8) return;
    try {
      const search = busy.during("Buscando endereço por CEP...", customerService.getAddress(zipCode));
      const told = await this.visit.here(search);
      logService.info("Endereço do CEP: ", told);
      Object.assign(this.address, noAddress, removeEmptyAttributes(told));
      this.lock();
    } catch (failure) {
      logService.error(failure);
      // The other fields belong to the old postal code, so the operator must be able to change them.
      this.locked = [];
      alertService.warn(marked(messageOf(failure, "Falha ao realizar consulta de CEP")));
    }
  }

  private lock(): void {
    this.locked = toldFields.filter((name) => this.address[name]);
  }
}
