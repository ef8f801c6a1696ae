import type { ReportsCtrl } from "../../report/ReportsCtrl";
import { EntryList } from "../../widgets/EntryList";
import { Screen } from "../../widgets/Screen";

export default function ReportList({ ctrl }: { ctrl: ReportsCtrl }) {
  const entries = ctrl.reports.map((report) => ({
    label: report.label,
    icon: report.icon,
    onClick: () => ctrl.open(report),
  }));
  return (
    <Screen title="Relatórios">
      <EntryList entries={entries} />
      {!entries.length && <p>Nenhum relatório disponível.</p>}
    </Screen>
  );
}
