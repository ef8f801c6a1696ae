import type { FiscalMenuModal } from "../../fiscal/FiscalMenuModal";
import { bindDigits } from "../../widgets/bind";
import { FiscalScreen } from "../../widgets/FiscalScreen";
import { MaskedField } from "../../widgets/fields/MaskedField";

export default function ExternalRequestsRegistered({ ctrl }: { ctrl: FiscalMenuModal }) {
  const { date } = ctrl.searchParams;
  const report = {
    canGenerate: date.length === 8,
    generate: () => ctrl.generateExternalRequestsRegistered(),
  };
  return (
    <FiscalScreen ctrl={ctrl} heading="Requisições Externas Registradas" report={report}>
      <MaskedField label="Data" pattern="99/99/9999" {...bindDigits(ctrl.searchParams, "date")} />
    </FiscalScreen>
  );
}
