import type { App } from "../app";
import type { CartCustomer } from "../customer/CartCustomer";
import type { Digits } from "../foundation/BaseConfig";
import { MathUtils } from "../foundation/MathUtils";
import type { DetailedPayment } from "../payment/SalePayment";
import type { Bill, BillCustomer, BillGroup, BillSearchData } from "./Bill";

/** Identifies one attempt to pay bills. */
export interface BillTransaction {
  appInfo: { name: string; version: string };
  transactionKey: {
    companyNumber: Digits;
    storeNumber: Digits;
    nsu: number;
    terminalNumber: Digits;
    /** In UTC. */
    date: string;
  };
}

export interface BillingIntegrationRequest {
  appInfo: BillTransaction["appInfo"];
  data: {
    transactionKey: BillTransaction["transactionKey"];
    operatorCode: string | undefined;
    authorizerCode: string | undefined;
    customerIdentification: CartCustomer;
    readInputType: BillSearchData["readInputType"];
    payments: DetailedPayment[];
    billing: { customer: BillCustomer; billingItems: PaidBill[] }[];
  };
}

type PaidBill = Bill & { installmentTotalValue: number; installmentNSU: number };

/** Bills and the payments that cover them. */
export interface PaidBills {
  /** The customer who pays. */
  customer: CartCustomer;
  readInputType: BillSearchData["readInputType"];
  bills: BillGroup[];
  /** The operator who has received the payments, and the terminal at which he did. */
  operatorCode: string | undefined;
  terminal: Pick<BillTransaction["transactionKey"], "companyNumber" | "storeNumber" | "terminalNumber">;
  authorizerCode: string | undefined;
  payments: DetailedPayment[];
}

/** Makes the request that registers a payment. Each attempt has new numbers: the cart's, and one for each bill. */
export function integrationRequest(app: App, paid: PaidBills): BillingIntegrationRequest {
  const { authorizerCode, bills, customer: customerIdentification, operatorCode } = paid;
  const { payments, readInputType } = paid;
  const { appInfo, transactionKey } = transactionNow(app, paid);
  return {
    appInfo,
    data: {
      transactionKey,
      operatorCode,
      authorizerCode,
      customerIdentification,
      readInputType,
      payments,
      billing: bills.map(({ customer = {}, items }) => {
        const { availableCreditValue, totalCreditValue, ...known } = customer;
        return { customer: known, billingItems: items.map((bill) => paidBill(app, bill)) };
      }),
    },
  };
}

function transactionNow({ cartService, fields, platform }: App, { terminal }: PaidBills): BillTransaction {
  const { nsu } = cartService.cart;
  const date = platform.clock.now().toISOString();
  return { appInfo: fields.appInfo, transactionKey: { ...terminal, nsu, date } };
}

function paidBill({ configService }: App, bill: Bill): PaidBill {
  const {
    arreared,
    chargeInitialTotalValue,
    contractInstallmentsNumber,
    minPaymentValue,
    selected,
    ...sent
  } = bill;
  const { chargeTotalValue, discountValue, installmentValue } = bill;
  return {
    ...sent,
    installmentTotalValue: MathUtils.round(installmentValue + chargeTotalValue - discountValue),
    installmentNSU: configService.nsuControll.incrementNSU(),
  };
}
