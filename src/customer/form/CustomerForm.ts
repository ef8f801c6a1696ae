import type { App } from "../../app";
import { type DocumentType, isSameDocument } from "../../foundation/documents";
import { DocumentEntry } from "../../foundation/entries/DocumentEntry";
import { EmailEntry } from "../../foundation/entries/EmailEntry";
import { messageOf } from "../../foundation/failures";
import { marked } from "../../shell/text";
import type { Visit } from "../../shell/Visit";
import type { CartCustomer } from "../CartCustomer";
import {
  addressFields,
  localNumber,
  name,
  type PersonField,
  type PersonValues,
  phone,
  stateRegistration,
  trimmed,
} from "../personFields";
import { MarketingConsent } from "./MarketingConsent";
import { mandatoryFields } from "./mandatoryFields";

/** The data of a customer, with the changes that the operator types. */
export class CustomerForm {
  document: DocumentEntry;
  readonly email: EmailEntry;
  /** Missing in stores that don't ask for it. */
  consent: MarketingConsent | undefined;
  private readonly given: PersonValues;
  private readonly values: PersonValues;
  private readonly mandatory: string[];
  /** The address that belongs to the postal code. These fields are locked as long as the code stays. */
  private told: PersonValues = {};

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly known?: CartCustomer,
  ) {
    const { documentType, document, email, stateRegistration, name, address } = known ?? {};
    this.document = new DocumentEntry(app, documentType, document);
    this.email = new EmailEntry(app, email);
    this.given = { ...address, phone: localNumber(address?.phone), stateRegistration, name };
    this.values = { ...this.given };
    this.mandatory = mandatoryFields(app.configService.config.business.customer_mandatory_fields);
    this.takeConsentOf(known);
  }

  /** The fields between the document and the e-mail address. */
  get personFields(): PersonField[] {
    const fields = this.document.type === "CNPJ" ? [stateRegistration, name] : [name];
    return fields.map((field) => this.asked(field));
  }

  /** The field below the e-mail address. */
  get phoneField(): PersonField {
    return this.asked(phone);
  }

  /** The fields of the address. */
  get addressFields(): PersonField[] {
    const fields = addressFields.filter(({ name }) => name !== "cityCode");
    return fields.map((field) => this.asked(field));
  }

  isMandatory(field: string): boolean {
    return this.mandatory.includes(field);
  }

  textOf({ name }: PersonField): string {
    return String(this.values[name] ?? "");
  }

  isLocked({ name, rule }: PersonField): boolean {
    const told = this.told[name];
    return Boolean(told) && rule.test(String(told));
  }

  change({ name }: PersonField, text: string): void {
    this.values[name] = text;
    if (name === "city") this.values.cityCode = undefined;
    if (name === "zipCode") void this.findAddress(text);
    this.withdrawConsent();
  }

  changeEmail(text: string): void {
    this.email.type(text);
    this.withdrawConsent();
  }

  changeType(type: DocumentType): void {
    this.changeDocument(() => {
      this.document.type = type;
    });
    this.values.stateRegistration = undefined;
  }

  /** Changes the document. Another document is another person: the consent of the first one does not count for him. */
  changeDocument(change: () => void): void {
    const wasKnown = this.isKnown;
    change();
    if (this.isKnown !== wasKnown) this.takeConsentOf(this.isKnown ? this.known : undefined);
  }

  isReachableBy(field: "email" | "phone"): boolean {
    return (field === "email" ? this.email.typed : this.textOf(phone)).trim() !== "";
  }

  /** Whether the form still shows the customer with whom it was opened. With another document it is another person. */
  get isKnown(): boolean {
    const { known, document } = this;
    if (!known?.document) return known !== undefined;
    return isSameDocument(known.document, document.text) && (known.documentType ?? "CPF") === document.type;
  }

  /** Whether the document is complete and valid. A short passport number counts only if the customer came with it. */
  get hasDocument(): boolean {
    const { type, text, state } = this.document;
    const isWhole = type !== "PASSPORT" || text.length === 9 || text === this.known?.document;
    return state === "valid" && isWhole;
  }

  get isValid(): boolean {
    const { email, personFields, phoneField, addressFields } = this;
    return (
      this.hasDocument &&
      !email.isWrong &&
      (email.defaultEmail !== undefined || !this.isMandatory("email")) &&
      [...personFields, phoneField, ...addressFields].every((field) => field.rule.test(this.textOf(field)))
    );
  }

  /** A new record with the typed data. If the customer was known before, it keeps all his other fields. */
  get customer(): CartCustomer {
    const { type: documentType, text: document } = this.document;
    const { stateRegistration = "", name, ...address } = trimmed(this.values);
    return {
      ...(this.isKnown && this.known),
      ...(this.consent && { marketingPreferences: { ...this.consent.preferences } }),
      documentType,
      document,
      stateRegistration: documentType === "CNPJ" ? stateRegistration.toUpperCase() : undefined,
      name,
      email: this.email.defaultEmail,
      address,
    };
  }

  /**
   * The field with the store's own rules. A value that the customer came with is always valid, so that nobody has to
   * cut or invent anything.
   */
  private asked(field: PersonField): PersonField {
    const given = this.given[field.name];
    const test = (text: string) =>
      text ? text === given || field.rule.test(text) : !this.isMandatory(field.name);
    return { ...field, rule: { test }, mark: undefined };
  }

  private takeConsentOf(customer: CartCustomer | undefined): void {
    const { customer_data_marketing_fields, show_marketing_fields } = this.app.configService.config.business;
    if (show_marketing_fields !== true) return;
    this.consent = new MarketingConsent(customer_data_marketing_fields ?? "", customer?.marketingPreferences);
    this.withdrawConsent();
  }

  /** Withdraws the consent for an address or phone that was deleted. It does not come back with a new one. */
  private withdrawConsent(): void {
    for (const field of ["email", "phone"] as const)
      if (!this.isReachableBy(field)) this.consent?.clear(field);
  }

  private async findAddress(zipCode: string): Promise<void> {
    const { alertService, busy, customerService } = this.app;
    this.told = {};
    if (zipCode.length < 8) return;
    try {
      const search = busy.during("Buscando endereço por cep...", customerService.getAddress(zipCode));
      this.told = await this.visit.here(search);
      Object.assign(this.values, this.told);
    } catch (failure) {
      await alertService.warn(marked(messageOf(failure, "Falha ao realizar consulta de CEP")));
    }
  }
}
