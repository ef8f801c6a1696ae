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
  /** The city's code at the national statistics office (IBGE). */
  cityCode?: string;
  state?: string;
  country?: string;
}

/** The ways by which the store may send advertising. */
export interface MarketingPreferences {
  phoneCall: boolean;
  sms: boolean;
  email: boolean;
  whatsapp: boolean;
}

export interface Biometrics {
  id?: string;
  /** The customer can be recognised by his face. */
  enabled?: boolean;
  /** A JPEG in Base64. */
  faceImage?: string;
}

/**
 * A customer as the back office knows him, with some fields of the app. Other fields that the back office sends are
 * kept, and go back unchanged.
 */
export interface CartCustomer {
  document?: string;
  /** "CPF", "CNPJ", "PASSPORT" or "RNE". */
  documentType?: string;
  /** Only companies have one. */
  stateRegistration?: string;
  name?: string;
  email?: string;
  customerId?: string;
  custumerCode?: string;
  phoneNumber?: string;
  address?: CustomerAddress;
  /** Earlier delivery addresses. */
  deliveryAddresses?: CustomerAddress[];
  /** Notices for the operator when the form finds the customer. */
  customerWarnings?: string[];
  marketingPreferences?: MarketingPreferences;
  /** The PIN with which he accepted the store's terms. */
  pinCode?: string;
  pinType?: string;

  employee?: boolean;
  /** An employee's number, and the number that he gave when he was asked for it. */
  registration?: string;
  registrationConfirm?: string;
  /** Percentages: for all his purchases, and for his first payment with the store card. */
  employeeDiscountPercentage?: number;
  firstPurchaseDiscountPercentage?: number;
  /** Only the promotion engine uses these. */
  groupCode?: Digits;
  additionalDiscountRules?: unknown;
  additionalCampaigns?: unknown;
  /** Each programme has its own points. Only the first programme counts. */
  loyaltyPrograms?: { name?: string; category?: string; iconUrl?: string; points?: number }[];
  loyaltyParticipant?: boolean;
  /** Reais. */
  vouchersBalance?: number;
  coupon?: { couponCode: string; value: number };
  /** The covenants of which he is a member. When a covenant pays this sale, only that one, by its code. */
  covenants?: (Partial<Covenant> & { covenantCode?: string })[];

  /** In reais: the store credit that he has left, and the amounts that he may draw in cash. */
  avaliableCredit?: number;
  avaliableCreditFinancialItems?: number;
  avaliableFastCashWithdraw?: number;
  /** Payment methods that he may use in addition to the store's. */
  avaliablePaymentMethods?: string[];
  /** His store card, and the code of its authoriser. */
  cardNumber?: string;
  cardExpirationDate?: string;
  processor?: Digits;
  /** He has never paid with his store card. */
  firstPurchase?: boolean;
  closeBillingDay?: Digits;
  dueDate?: Digits;
  /** Payment-protection insurance is to be offered to him. */
  offerCustomerInsurance?: boolean;
  /** "INACTIVE" or "NO_DATA": his face is unknown. "OFFLINE": the service can't tell. */
  faceBiometryStatus?: string;
  /** Data for payment methods that recognise his face. */
  biometrics?: Biometrics;
}
