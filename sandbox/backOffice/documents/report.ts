import { groupsBy, sumValues } from "../../../src/report/groups";
import type { SaleSummary } from "../../../src/report/ReportService";
import type { BackOffice } from "../BackOffice";
import { dayOf, startOf } from "../days";
import type { ReportRequest } from "../resources/reports";
import { type Printable, printable } from "./printable";
import { amount, writeStore } from "./sale";

const isSale = ({ sale }: SaleSummary) => sale;
const isOther = ({ sale }: SaleSummary) => !sale;

/** A day's takings of each terminal: its sales, and apart from them all other money that came in. */
export function reportOf(
  office: BackOffice,
  { initialDate, storeNumber }: ReportRequest,
  lines: SaleSummary[],
): Printable {
  return printable("Movimento da loja", (paper) => {
    const write = (name = "", some: SaleSummary[]) => paper.pair(name, amount(sumValues(some)));
    const writeMethods = (title: string, some: SaleSummary[]) => {
      if (some.length) paper.write(title);
      for (const group of groupsBy(some, "paymentMethodCode"))
        write(group[0]?.paymentMethodDescription, group);
    };
    writeStore(paper, office, { storeNumber });
    paper.centre(`Movimento do dia ${dayOf(initialDate ? startOf(initialDate) : office.clock.now())}`);
    for (const own of groupsBy(lines, "terminalNumber")) {
      paper.rule();
      paper.write(`Terminal ${own[0]?.terminalNumber}`);
      writeMethods("VENDAS", own.filter(isSale));
      writeMethods("OUTROS", own.filter(isOther));
    }
    paper.rule();
    write("Total vendas", lines.filter(isSale));
    write("Total outros", lines.filter(isOther));
  });
}
