import type { ChargeForm } from "../../billing/BillSelection";
import { focusFirst } from "../../widgets/bind";
import { QoCampoMoeda } from "../../widgets/fields/QoCampoMoeda";

export default function Charges({ ctrl: form }: { ctrl: ChargeForm }) {
  return (
    <div ref={focusFirst}>
      <QoCampoMoeda
        label="Juros"
        model={form.charges}
        valormax={form.most}
        closedByEnter
        onModel={(charges) => {
          form.charges = charges;
        }}
      />
    </div>
  );
}
