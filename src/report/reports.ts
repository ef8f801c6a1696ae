import { ChartColumn, type LucideIcon, Store, Tablet, UserRound, UsersRound } from "lucide-preact";
import type { App } from "../app";
import {
  STORE_SALES_BY_STORE_REPORT,
  STORE_SALES_BY_TERMINAL_REPORT,
  STORE_SALES_REPORT,
} from "../shell/permissions";
import type { ScreenName } from "../shell/states";
import type { ReportSearchCtrl } from "./ReportSearchCtrl";
import type { SaleSummary, SalesReportResult } from "./ReportService";

/** A report: its screens, its search, and the fields that group its lines into cards. */
export interface Report {
  /** The report's name in the store's settings. */
  name: string;
  label: string;
  icon: LucideIcon;
  permission?: string;
  /** Each report needs a search screen of its own: by it the app knows which report the operator wants. */
  search: ScreenName;
  result: ScreenName;
  details: ScreenName;
  /** True for a report about a period. Other reports are about one day and have a document. */
  isOfPeriod?: boolean;
  /** The list to which the operator may limit the report. */
  choice?: "terminals" | "operators";
  ask(fields: ReportSearchCtrl): Promise<SalesReportResult>;
  /** The fields that have the same value in all lines of a card. */
  cardsBy: (keyof SaleSummary)[];
  /** Whether the report shows the brands of payment cards. */
  byBrand?: boolean;
}

const consolidated = {
  result: "calderine.consolidatedstoresalesresult",
  details: "calderine.consolidatedstoresalesdetails",
  cardsBy: ["terminalNumber"],
} satisfies Partial<Report>;
const analytical = {
  result: "calderine.consolidatedstoresalesanalyticalresult",
  details: "calderine.consolidatedstoresalesanalyticaldetails",
  cardsBy: ["terminalNumber"],
  byBrand: true,
} satisfies Partial<Report>;

/** Every report that there is, in the order of the menu. */
export const allReports: Report[] = [
  {
    name: "MY_SALES",
    label: "Minhas Vendas",
    icon: UserRound,
    search: "calderine.mysalessearch",
    result: "calderine.mysalesresult",
    details: "calderine.mysalesdetails",
    isOfPeriod: true,
    ask: ({ app, finalDate, initialDate, terminalTypes }) =>
      app.reportService.operatorsales(initialDate.date, finalDate.date, terminalTypes),
    cardsBy: ["terminalNumber", "date"],
  },
  {
    name: "STORE_SALES",
    label: "Vendas Loja",
    icon: UsersRound,
    permission: STORE_SALES_REPORT,
    search: "calderine.storesalessearch",
    result: "calderine.storesalesresult",
    details: "calderine.storesalesdetails",
    isOfPeriod: true,
    choice: "operators",
    ask: ({ app, choice, finalDate, initialDate, terminalTypes }) =>
      app.reportService.storesales(initialDate.date, finalDate.date, choice?.ids ?? null, terminalTypes),
    cardsBy: ["operatorCode", "date"],
  },
  {
    ...consolidated,
    name: "CONSOLIDATED_STORE_SALES",
    label: "Consolidado Loja",
    icon: Store,
    permission: STORE_SALES_REPORT,
    search: "calderine.consolidatedstoresalessearch",
    ask: ({ app, initialDate }) => app.reportService.consolidatedsales(initialDate.date, 2),
  },
  {
    ...analytical,
    name: "CONSOLIDATED_STORE_SALES_BY_STORE",
    label: "Movimento Loja",
    icon: ChartColumn,
    permission: STORE_SALES_BY_STORE_REPORT,
    search: "calderine.consolidatedstoresalesbystoresearch",
    choice: "terminals",
    ask: ({ app, choice, initialDate }) =>
      app.reportService.consolidatedsalesanalytical(initialDate.date, 3, choice?.ids ?? null),
  },
  {
    ...analytical,
    name: "CONSOLIDATED_STORE_SALES_BY_TERMINAL",
    label: "Movimento Terminal",
    icon: Tablet,
    permission: STORE_SALES_BY_TERMINAL_REPORT,
    search: "calderine.consolidatedstoresalesbyterminalsearch",
    ask: ({ app, initialDate }) => app.reportService.consolidatedsalesanalytical(initialDate.date, 4),
  },
];

/** The report to which the current screen belongs. Reports that share their result screen show the same there. */
export function currentReport({ screens }: App): Report {
  const name = screens.current?.state.name as ScreenName;
  return allReports.find(({ details, result, search }) => [search, result, details].includes(name)) as Report;
}
