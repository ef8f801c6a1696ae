import type { App } from "../../app";
import type { DocumentType } from "../../foundation/documents";
import { messageOf } from "../../foundation/failures";
import { marked } from "../../shell/text";
import type { Visit } from "../../shell/Visit";
import { DocumentEntry } from "../../widgets/fields/DocumentEntry";
import { EmailEntry } from "../../widgets/fields/EmailEntry";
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

/** What is known of one customer, and what the operator makes of it. */
export class CustomerForm {
  document: DocumentEntry;
  readonly email: EmailEntry;
  /** In a store that asks for it. */
  consent: MarketingConsent | undefined;
  private readonly given: PersonValues;
  private readonly values: PersonValues;
  private readonly mandatory: string[];
  /** What the postal code stands for: as long as it does, nobody changes that. */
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

  /** Who the customer is beside his document, above his e-mail. */
  get personFields(): PersonField[] {
    const fields = this.document.type === "CNPJ" ? [stateRegistration, name] : [name];
    return fields.map((field) => this.asked(field));
  }

  /** Below it. */
  get phoneField(): PersonField {
    return this.asked(phone);
  }

  /** Where he lives. */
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

  /** Nobody agrees to anything for somebody else. */
  changeDocument(change: () => void): void {
    const wasKnown = this.isKnown;
    change();
    if (this.isKnown !== wasKnown) this.takeConsentOf(this.isKnown ? this.known : undefined);
  }

  isReachableBy(field: "email" | "phone"): boolean {
    return (field === "email" ? this.email.typed : this.textOf(phone)).trim() !== "";
  }

  /** Whether this is still who was known before: with another document it is another person. */
  get isKnown(): boolean {
    const { known, document } = this;
    if (!known?.document) return known !== undefined;
    return known.document === document.text && (known.documentType ?? "CPF") === document.type;
  }

  /** It is typed to its end, and right. A shorter passport is taken only from who came with it. */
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

  /** A new record: what is shown and, of who was known before, everything else. */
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

  /** The field as this store asks for it. What the customer came with is not to be cut or made up. */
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

  /** Nobody gets anything where he can't be reached, nor later at another address unless he says so again. */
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
