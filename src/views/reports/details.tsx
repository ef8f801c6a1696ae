import { Mail, Monitor, Printer, Tablet } from "lucide-preact";
import { APP_NAME_DESC } from "../../foundation/AppFields";
import { formatDay } from "../../foundation/days";
import type { ReportDetailsCtrl } from "../../report/ReportDetailsCtrl";
import type { SaleSummary } from "../../report/ReportService";
import { BackButton } from "../../widgets/BackButton";
import { ButtonFloat } from "../../widgets/ButtonFloat";
import { LongList } from "../../widgets/LongList";
import { ReportHead } from "../../widgets/report/ReportHead";
import { ReportPeriod } from "../../widgets/report/ReportPeriod";
import { Takings } from "../../widgets/report/Takings";
import { Screen } from "../../widgets/Screen";

interface Props {
  ctrl: ReportDetailsCtrl;
}

export default function ReportDetails({ ctrl }: Props) {
  const { app, canPrint, canSendMail, cards, params, report } = ctrl;
  const back = <BackButton onClick={() => ctrl.goBack()} />;
  const buttons = (canPrint || canSendMail) && (
    <div class="floats">
      <ButtonFloat icon={Printer} label="Imprimir" visible={canPrint} onClick={() => ctrl.print()} />
      <ButtonFloat
        icon={Mail}
        label="Enviar por email"
        visible={canSendMail}
        onClick={() => ctrl.sendMail()}
      />
    </div>
  );
  return (
    <Screen title={APP_NAME_DESC} before={back} footer={buttons}>
      <ReportHead app={app} />
      {report.isOfPeriod ? <ReportPeriod {...params.searchParams} /> : <Day ctrl={ctrl} />}
      <LongList items={cards} row={(lines) => <Card ctrl={ctrl} lines={lines} />} />
    </Screen>
  );
}

function Day({ ctrl: { params } }: Props) {
  const { initialDate } = params.searchParams;
  const octNumber = params.saleSummaries[0]?.octNumber;
  return (
    <p>
      Data <b>{formatDay(initialDate)}</b> {octNumber && `- OCT ${octNumber}`}
    </p>
  );
}

function Card({ ctrl: { report }, lines }: Props & { lines: SaleSummary[] }) {
  const [{ date, operatorName, terminalNumber, terminalType }] = lines as [SaleSummary];
  const Icon = terminalType === "NERVA_TOLMO" ? Tablet : Monitor;
  return (
    <section class="report-card">
      <h2>
        {report.cardsBy.includes("operatorCode") ? (
          operatorName
        ) : (
          <>
            <Icon aria-hidden /> Terminal {terminalNumber}
          </>
        )}
        {report.cardsBy.includes("date") && date && <time>{formatDay(date)}</time>}
      </h2>
      <Takings lines={lines} withSubtotal byBrand={report.byBrand} />
    </section>
  );
}
