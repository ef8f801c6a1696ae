import type { Resource } from "../calls";
import { addresses } from "./addresses";
import { audit } from "./audit";
import { bills } from "./bills";
import { biometrics } from "./biometrics";
import { cards } from "./cards";
import { configuration } from "./configuration";
import { consentTerm } from "./consentTerm";
import { covenants } from "./covenants";
import { customers } from "./customers";
import { devices } from "./devices";
import { discountRules } from "./discountRules";
import { discounts } from "./discounts";
import { donations } from "./donations";
import { favorites } from "./favorites";
import { financial } from "./financial";
import { freight } from "./freight";
import { giftCards } from "./giftCards";
import { insurance } from "./insurance";
import { loyalty } from "./loyalty";
import { messages } from "./messages";
import { mobileRecharges } from "./mobileRecharges";
import { orders } from "./orders";
import { paf } from "./paf";
import { parking } from "./parking";
import { paymentLinks } from "./paymentLinks";
import { paymentPlans } from "./paymentPlans";
import { prescriptions } from "./prescriptions";
import { printers } from "./printers";
import { products } from "./products";
import { receipts } from "./receipts";
import { recharges } from "./recharges";
import { reports } from "./reports";
import { returns } from "./returns";
import { sales } from "./sales";
import { services } from "./services";
import { session } from "./session";
import { showcase } from "./showcase";
import { stock } from "./stock";
import { storeCards } from "./storeCards";
import { storeCredit } from "./storeCredit";
import { transactions } from "./transactions";
import { users } from "./users";
import { vouchers } from "./vouchers";
import { wallets } from "./wallets";

/** Everything that the back office offers. */
export const resources: Resource[] = [
  addresses,
  audit,
  bills,
  biometrics,
  cards,
  configuration,
  consentTerm,
  covenants,
  customers,
  devices,
  donations,
  discountRules,
  discounts,
  favorites,
  financial,
  freight,
  giftCards,
  insurance,
  loyalty,
  messages,
  mobileRecharges,
  orders,
  paymentLinks,
  paf,
  parking,
  paymentPlans,
  prescriptions,
  printers,
  products,
  receipts,
  recharges,
  reports,
  returns,
  sales,
  services,
  session,
  showcase,
  stock,
  storeCards,
  storeCredit,
  transactions,
  users,
  vouchers,
  wallets,
];
