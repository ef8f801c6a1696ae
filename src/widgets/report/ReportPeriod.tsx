import { formatDay } from "../../foundation/days";
import type { SearchParams } from "../../report/ReportSearchCtrl";

/** "De 01/03/2027 até 10/03/2027". A missing date is left out. */
export function ReportPeriod({ finalDate, initialDate }: SearchParams) {
  return (
    <p>
      De <b>{formatDay(initialDate)}</b> até <b>{formatDay(finalDate)}</b>
    </p>
  );
}
