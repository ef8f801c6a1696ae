import { MathUtils } from "../../../src/foundation/MathUtils";
import type { SaleSummary } from "../../../src/report/ReportService";
import type { BackOffice } from "../BackOffice";
import { dayOf } from "../days";
import type { ReportRequest } from "../resources/reports";
import { type Printable, printable } from "./printable";
import { amount, writeStore } from "./sale";

/** A day's takings, terminal by terminal. */
export function reportOf(
  office: BackOffice,
  { initialDate, storeNumber }: ReportRequest,
  lines: SaleSummary[],
): Printable {
  const terminals = new Set(lines.map(({ terminalNumber }) => Number(terminalNumber)));
  return printable("Movimento da loja", (paper) => {
    const write = (name: string, some: SaleSummary[]) =>
      paper.pair(name, amount(some.reduce((sum, { paymentValue }) => MathUtils.add(sum, paymentValue), 0)));
    writeStore(paper, office, { storeNumber });
    paper.centre(`Movimento do dia ${dayOf(initialDate ?? office.clock.now())}`);
    for (const terminal of [...terminals].sort((a, b) => a - b)) {
      const own = lines.filter(({ terminalNumber }) => Number(terminalNumber) === terminal);
      paper.rule();
      paper.write(`Terminal ${terminal}`);
      for (const name of new Set(own.map(({ paymentMethodDescription }) => paymentMethodDescription)))
        write(
          name,
          own.filter(({ paymentMethodDescription }) => paymentMethodDescription === name),
        );
    }
    paper.rule();
    write("Total", lines);
  });
}
