import type { Digits } from "../foundation/BaseConfig";

export interface CustomerAddress {
  zipCode?: string;
  phone?: string;
  addressName?: string;
  addressNumber?: string;
  addressComplement?: string;
  neighborhood?: string;
  city?: string;
  cityCode?: string;
  state?: string;
}

/** The customer of the sale, as identified. */
export interface CartCustomer {
  document?: string;
  /** "CPF", "CNPJ", "PASSPORT" or "RNE". */
  documentType?: string;
  /** Of a company. */
  stateRegistration?: string;
  name?: string;
  email?: string;
  customerId?: string;
  custumerCode?: string;
  employee?: boolean;
  /** Points are his own for each programme; the first one counts. */
  loyaltyPrograms?: { category?: string; points?: number }[];
  /** Reais. */
  vouchersBalance?: number;
  /** Store credit that is left to him, in reais. */
  avaliableCredit?: number;
  /** Methods that he may pay by beside those of the store. */
  avaliablePaymentMethods?: string[];
  /** "INACTIVE" or "NO_DATA": his face is not known; "OFFLINE": nobody can tell. */
  faceBiometryStatus?: string;
  phoneNumber?: string;
  address?: CustomerAddress;
  /** Of his store card, with the code of its authoriser. */
  cardNumber?: string;
  processor?: Digits;
  closeBillingDay?: Digits;
  dueDate?: Digits;
  /** He is to be offered payment-protection insurance. */
  offerCustomerInsurance?: boolean;
  coupon?: { couponCode: string; value: number };
}
