import { phoneDigits } from "../foundation/documents";
import { brazilianStates } from "./brazilianStates";
import type { CartCustomer, CustomerAddress } from "./CartCustomer";

/** The typed data of a person, without document and e-mail address. */
export type PersonValues = Pick<CartCustomer, "stateRegistration" | "name"> & CustomerAddress;

/** A field of a form. When its rule accepts an empty text, the field is optional. */
export interface PersonField {
  name: keyof PersonValues;
  label: string;
  rule: { test(text: string): boolean };
  maxLength?: number;
  /** For digits: the form in which they are written. */
  pattern?: string;
  hint?: string;
  /** A list to choose from, in place of typing: the stored values with their labels. */
  options?: Record<string, string>;
  /** The text after the label of a mandatory field. By default "Obrigatório". */
  mark?: string;
}

export const stateRegistration: PersonField = {
  name: "stateRegistration",
  label: "Inscrição Estadual",
  rule: /^(.{6,50})?$/,
  maxLength: 50,
};

export const name: PersonField = { name: "name", label: "Nome", rule: /^.{3,50}$/, maxLength: 50 };

export const phone: PersonField = {
  name: "phone",
  label: "Celular",
  rule: /^\d{10,11}$/,
  pattern: "9999999|()9999-9999|()99999-9999|(99)9999-9999|(99)99999-9999",
  hint: "(99)99999-9999",
};

export const addressFields: PersonField[] = [
  { name: "zipCode", label: "CEP", rule: /^\d{5}-?\d{3}$/, pattern: "99999-999" },
  { name: "addressName", label: "Logradouro", rule: /^.{1,50}$/, maxLength: 50 },
  { name: "addressNumber", label: "Número", rule: /^\d{1,9}$/, pattern: "999999999" },
  { name: "addressComplement", label: "Complemento", rule: /^.{0,35}$/, maxLength: 35 },
  { name: "neighborhood", label: "Bairro", rule: /^.{1,60}$/, maxLength: 60 },
  { name: "city", label: "Cidade", rule: /^.{1,60}$/, maxLength: 60 },
  { name: "cityCode", label: "Cidade (Código IBGE)", rule: /^.{7}$/, maxLength: 7 },
  { name: "state", label: "Estado", rule: /./, options: { "": "", ...brazilianStates }, mark: "Obrig." },
];

/** The values without blanks at their ends. Keyboards add them after a word, and fiscal documents don't accept them. */
export function trimmed(values: PersonValues): PersonValues {
  const trim = (value: unknown) => (typeof value === "string" ? value.trim() : value);
  return Object.fromEntries(Object.entries(values).map(([name, value]) => [name, trim(value)]));
}

/** The digits of a phone number without the country code. */
export function localNumber(phone: unknown): string {
  const digits = phoneDigits(phone);
  return digits.length > 11 ? digits.slice(-10 - (digits.length % 2)) : digits;
}
