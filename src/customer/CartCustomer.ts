import type { Digits } from "../foundation/BaseConfig";
import type { Covenant } from "../tender/covenant/CovenantService";

export interface CustomerAddress {
  zipCode?: string;
  phone?: string;
  addressName?: string;
  addressNumber?: string;
  addressComplement?: string;
  neighborhood?: string;
  city?: string;
  /** Of the national statistics office. */
  cityCode?: string;
  state?: string;
  country?: string;
}

/** The ways by which a store may advertise to somebody. */
export interface MarketingPreferences {
  phoneCall: boolean;
  sms: boolean;
  email: boolean;
  whatsapp: boolean;
}

export interface Biometrics {
  id?: string;
  /** He is recognised by his face. */
  enabled?: boolean;
  /** A JPEG in Base64. */
  faceImage?: string;
}

/**
 * A customer as the back office knows him, with what the app adds. What else the back office sends travels along and
 * goes back as it came.
 */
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
  phoneNumber?: string;
  address?: CustomerAddress;
  /** Where he has had goods sent. */
  deliveryAddresses?: CustomerAddress[];
  /** What the operator is to read about him when the form finds him. */
  customerWarnings?: string[];
  marketingPreferences?: MarketingPreferences;
  /** By which he agreed to the store's terms. */
  pinCode?: string;
  pinType?: string;

  employee?: boolean;
  /** Of an employee, and what he gave as such. */
  registration?: string;
  registrationConfirm?: string;
  /** Per cent: of all that he buys, and of what he pays with his store card for the first time. */
  employeeDiscountPercentage?: number;
  firstPurchaseDiscountPercentage?: number;
  /** For the promotion engine alone. */
  groupCode?: Digits;
  additionalDiscountRules?: unknown;
  additionalCampaigns?: unknown;
  /** Points are his own for each programme; the first one counts. */
  loyaltyPrograms?: { name?: string; category?: string; iconUrl?: string; points?: number }[];
  loyaltyParticipant?: boolean;
  /** Reais. */
  vouchersBalance?: number;
  coupon?: { couponCode: string; value: number };
  /** Those that he is a member of, or the one of this sale, by its code alone. */
  covenants?: (Partial<Covenant> & { covenantCode?: string })[];

  /** Store credit that is left to him, in reais; then what of it he may draw in cash. */
  avaliableCredit?: number;
  avaliableCreditFinancialItems?: number;
  avaliableFastCashWithdraw?: number;
  /** Methods that he may pay by beside those of the store. */
  avaliablePaymentMethods?: string[];
  /** Of his store card, with the code of its authoriser. */
  cardNumber?: string;
  cardExpirationDate?: string;
  processor?: Digits;
  /** He has never paid with it. */
  firstPurchase?: boolean;
  closeBillingDay?: Digits;
  dueDate?: Digits;
  /** He is to be offered payment-protection insurance. */
  offerCustomerInsurance?: boolean;
  /** "INACTIVE" or "NO_DATA": his face is not known; "OFFLINE": nobody can tell. */
  faceBiometryStatus?: string;
  /** What is known of his face, for the payment methods that want it. */
  biometrics?: Biometrics;
}
