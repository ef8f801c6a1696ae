import { ChartColumn, type LucideIcon, Store, Tablet, UserRound, UsersRound } from "lucide-preact";
import type { ReportsCtrl } from "../../report/ReportsCtrl";
import type { ReportIcon } from "../../report/reports";
import { EntryList } from "../../widgets/EntryList";
import { Screen } from "../../widgets/Screen";

const icons: Record<ReportIcon, LucideIcon> = {
  person: UserRound,
  people: UsersRound,
  store: Store,
  chart: ChartColumn,
  terminal: Tablet,
};

export default function ReportList({ ctrl }: { ctrl: ReportsCtrl }) {
  const entries = ctrl.reports.map((report) => ({
    label: report.label,
    icon: icons[report.icon],
    onClick: () => ctrl.open(report),
  }));
  return (
    <Screen title="Relatórios">
      <EntryList entries={entries} />
      {!entries.length && <p>Nenhum relatório disponível.</p>}
    </Screen>
  );
}
