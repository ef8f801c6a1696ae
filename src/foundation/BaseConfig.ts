import { Business } from "./Business";
import type { parameterTable } from "./parameters/parameterTable";

/** A number that the back office sends as a number or as text. It is passed on in the form in which it came. */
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

/** The store as the back office sends it. Fields that are not listed here are kept, too. */
export interface Store {
  cnpj?: string;
  /** `state` has two letters. */
  address?: { state?: string };
}

/** The provider of payment plans for each payment method; `timeout` is in milliseconds. */
export type PaymentPlanProviders = Record<string, { id: string; timeout?: string }>;

type Row = (typeof parameterTable)[keyof typeof parameterTable];

/** Marks the settings that `parameterTable` stores without a conversion: the back office may send null for them. */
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
