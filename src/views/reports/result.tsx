import { APP_NAME_DESC } from "../../foundation/AppFields";
import { formatDay } from "../../foundation/days";
import { formatMoney } from "../../foundation/money";
import { sumSaleValues } from "../../report/groups";
import type { ReportResultCtrl } from "../../report/ReportResultCtrl";
import { ReportHead } from "../../widgets/report/ReportHead";
import { ReportPeriod } from "../../widgets/report/ReportPeriod";
import { Takings } from "../../widgets/report/Takings";
import { Screen } from "../../widgets/Screen";

export default function ReportResult({ ctrl }: { ctrl: ReportResultCtrl }) {
  const { app, params, report } = ctrl;
  const { saleSummaries, searchParams } = params;
  const { initialDate } = searchParams;
  return (
    <Screen title={APP_NAME_DESC} onSubmit={() => ctrl.showDetails()} action="Ver detalhes">
      <ReportHead app={app} />
      {report.isOfPeriod && <ReportPeriod {...searchParams} />}
      <p class="report-total">
        {report.isOfPeriod ? "Total Vendas do período" : `Total Vendas do dia ${formatDay(initialDate)}`}
        <strong>{formatMoney(sumSaleValues(saleSummaries))}</strong>
      </p>
      <Takings lines={saleSummaries} withIcons />
    </Screen>
  );
}
