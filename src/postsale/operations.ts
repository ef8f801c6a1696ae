import type { App } from "../app";
import { openReprint } from "../fiscal/reprint";
import type { PermissionRequest } from "../shell/AuthoriserDialogue";
import { ANNULMENT, DETACHED_DISABLE_RFID_TAGS, DONATION, EXCHANGE_OPERATION } from "../shell/permissions";
import type { FlowScreen } from "../shell/states";
import type { CurrentUser } from "../shell/UserService";

/** An operation beside a sale, such as a return. */
export interface Operation {
  text: string;
  icon: OperationIcon;
  /** The store offers the operation when its setting has one of these names. */
  names: readonly string[];
  screen: FlowScreen;
  /** The screen's parameters. `authorizer` is the operator, or the login of the person who allowed it. */
  params?(authorizer: CurrentUser | string, app: App): Record<string, unknown>;
  /** Runs instead of opening the screen. */
  open?(app: App): Promise<void>;
  permission?: PermissionRequest;
  needsCustomer?: boolean;
  /** The sale in the cart stays as it is. */
  keepsSale?: boolean;
  /** Takes the products out of the sale before the operation begins. Otherwise the sale ends with the operation. */
  emptiesSale?: boolean;
  /** The operation exists only where the store reads tags. */
  byRfid?: boolean;
}

export type OperationIcon =
  "exchange" | "return" | "donation" | "receipt" | "bill" | "tag" | "alarm" | "undo";

const withOp = (op: string) => (authorizer: CurrentUser | string) => ({ op, authorizer });
const exchange = { text: "Troca", icon: "exchange" } as const;
const changeOfTags = {
  icon: "tag",
  names: ["DETACHED_CHANGE_RFID_TAG"],
  screen: "calderine.rfid-detached-change-tag-header",
  permission: { id: DETACHED_DISABLE_RFID_TAGS, description: "Alteração Avulsa de Tags RFID" },
  emptiesSale: true,
  byRfid: true,
} as const;

/** All operations, in the order of the menu. */
export const allOperations: Operation[] = [
  {
    ...exchange,
    names: ["EXCHANGE", "EXCHANGE_V1"],
    screen: "calderine.transactionsearch",
    params: withOp("EXCHANGE"),
    needsCustomer: true,
  },
  {
    ...exchange,
    names: ["EXCHANGE_V2"],
    screen: "calderine.exchangetransactioncustomerIdentification",
    params: (authorizer) => ({ authorizer }),
    permission: { id: EXCHANGE_OPERATION, description: "Operação de Troca" },
    emptiesSale: true,
  },
  {
    ...exchange,
    names: ["EXCHANGE_V3"],
    screen: "calderine.exchangetransactioncustomerIdentificationv3",
    emptiesSale: true,
  },
  {
    text: "Devolução",
    icon: "return",
    names: ["RETURN"],
    screen: "calderine.transactionsearch",
    params: withOp("RETURN"),
    needsCustomer: true,
  },
  {
    text: "Doação",
    icon: "donation",
    names: ["DONATION"],
    screen: "calderine.donation",
    params: withOp("DONATION"),
    permission: { id: DONATION },
    needsCustomer: true,
  },
  {
    text: "Reimpressão de Cupom",
    icon: "receipt",
    names: ["REPRINT"],
    screen: "calderine.reprintsearch",
    open: openReprint,
    keepsSale: true,
  },
  {
    text: "Pagamentos",
    icon: "bill",
    names: ["BILLING_PAYMENT"],
    screen: "calderine.billingpaymentmenu",
    params: withOp("BILLING_PAYMENT"),
    emptiesSale: true,
  },
  {
    ...changeOfTags,
    text: "Ativação Avulsa - RFID",
    params: (_, { configService }) => ({
      changeHeadersTo: configService.config.business.epc_enable_prefix,
    }),
  },
  {
    ...changeOfTags,
    text: "Desativação Avulsa - RFID",
    params: (_, { configService }) => ({
      changeHeadersTo: configService.config.business.epc_disable_prefix,
    }),
  },
  {
    text: "Desativação de Alarmes",
    icon: "alarm",
    names: ["RFID_DEACTIVATION"],
    screen: "calderine.rfid-tag-deactivation-menu",
    emptiesSale: true,
    byRfid: true,
  },
  {
    text: "Anulação",
    icon: "undo",
    names: ["ANNULMENT"],
    screen: "calderine.transactionsearch",
    params: withOp("ANNULMENT"),
    permission: { id: ANNULMENT, description: "Anulação da Venda" },
  },
];
