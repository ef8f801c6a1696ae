import type { ChargeForm } from "../../billing/BillSelection";
import { bindNumber, focusFirst } from "../../widgets/bind";
import { QoCampoMoeda } from "../../widgets/fields/QoCampoMoeda";

export default function Charges({ ctrl: form }: { ctrl: ChargeForm }) {
  return (
    <div ref={focusFirst}>
      <QoCampoMoeda label="Juros" {...bindNumber(form, "charges")} valormax={form.most} closedByEnter />
    </div>
  );
}
