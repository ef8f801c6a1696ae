import { Business } from "./Business";
import type { parameterTable } from "./parameters/parameterTable";

/** A number that comes as a number or as its digits, and is passed on as it came. */
export type Digits = string | number;

export interface Server {
  host: string;
  port: Digits;
  secure: boolean;
}

export interface TefServer extends Server {
  secondaryHost?: string;
  secondaryPort?: Digits;
  establishmentCode?: string;
  provider?: string;
  /** Secret. */
  certificatePassword?: string;
  /** Secret. */
  certificateActivationKey?: string;
  storeCnpj?: string;
  storeNumber?: Digits;
  terminalNumber?: Digits;
  /** Secret. */
  httpsPassword?: string;
  /** "HEXADECIMAL" for a password given in hexadecimal. */
  httpsPasswordType?: string;
  sslProvider?: string;
}

/** The store as the back office knows it, kept whole. */
export interface Store {
  cnpj?: string;
  /** `state` has two letters. */
  address?: { state?: string };
}

/** Who finds the payment plans, by payment method; `timeout` is in milliseconds. */
export type PaymentPlanProviders = Record<string, { id: string; timeout?: string }>;

type Row = (typeof parameterTable)[keyof typeof parameterTable];

/** What the table stores as it comes may be null: whoever reads it has to bear that. */
type Received<Section extends string, T> = {
  [Name in keyof T]: `${Section}.${Name & string}` extends Row ? T[Name] | null : T[Name];
};

/** The terminal's settings, with their built-in values. */
export class BaseConfig {
  /** The back office has configured this terminal. */
  configLoaded = false;
  companyNumber: Digits = "";
  storeNumber: Digits = "";
  /** Null in the records of some devices. */
  store: Store | null = {};
  terminalNumber: Digits = "";
  eftStoreNumber: Digits = "";
  appType?: string;
  quorwebservices: Server = { host: "", port: 0, secure: true };
  orderserver: Server = { host: "", port: 0, secure: false };
  tefserver: Received<"tefserver", TefServer> = { host: "", port: 0, secure: false };
  /** Also the name of the page's style class. */
  theme = "Quor";
  business: Received<"business", Business> = new Business();
  login = { keyboard_type: "Alphanumeric" };
  sms_info = { order_ready: { sender_id: "", message: "" } };
  payment_plan: {
    search: { providers: PaymentPlanProviders | null; fb_providers: PaymentPlanProviders | null };
  } = { search: { providers: {}, fb_providers: {} } };
}
