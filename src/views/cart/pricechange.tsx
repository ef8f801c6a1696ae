import type { PriceForm } from "../../cart/screen/priceChange";
import { bind, bindNumber, focusFirst } from "../../widgets/bind";
import { QoCampoMoeda } from "../../widgets/fields/QoCampoMoeda";

export default function PriceChange({ ctrl: form }: { ctrl: PriceForm }) {
  return (
    <div ref={focusFirst}>
      <QoCampoMoeda label="Preço original" model={form.currentPrice} somenteleitura />
      <QoCampoMoeda label="Preço Novo" {...bindNumber(form, "newPrice")} valormax={form.maxPrice} />
      {form.reasons.length > 1 && (
        <label>
          Motivo
          <select {...bind(form, "reason")}>
            <option value="" />
            {form.reasons.map((reason) => (
              <option key={reason}>{reason}</option>
            ))}
          </select>
        </label>
      )}
    </div>
  );
}
