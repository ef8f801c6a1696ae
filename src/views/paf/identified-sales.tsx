import type { FiscalMenuModal } from "../../fiscal/FiscalMenuModal";
import { bindDigits } from "../../widgets/bind";
import { FiscalScreen } from "../../widgets/FiscalScreen";
import { MaskedField } from "../../widgets/fields/MaskedField";

export default function IdentifiedSales({ ctrl }: { ctrl: FiscalMenuModal }) {
  const { date } = ctrl.searchParams;
  const report = { canGenerate: date.length === 6, generate: () => ctrl.generateIdentifiedSales() };
  return (
    <FiscalScreen ctrl={ctrl} heading="Saídas Identificadas pelo CPF/CNPJ" report={report}>
      <MaskedField label="Mês / Ano" pattern="99/9999" {...bindDigits(ctrl.searchParams, "date")} />
      <MaskedField
        label="CPF / CNPJ"
        pattern="999.999.999-99|99.999.999/9999-99"
        {...bindDigits(ctrl.searchParams, "document")}
      />
    </FiscalScreen>
  );
}
