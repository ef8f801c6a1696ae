import type { PriceForm } from "../../cart/screen/priceChange";
import { focusFirst } from "../../widgets/bind";
import { QoCampoMoeda } from "../../widgets/fields/QoCampoMoeda";

export default function PriceChange({ ctrl: form }: { ctrl: PriceForm }) {
  return (
    <div ref={focusFirst}>
      <QoCampoMoeda label="Preço original" model={form.currentPrice} somenteleitura />
      <QoCampoMoeda
        label="Preço Novo"
        model={form.newPrice}
        valormax={form.maxPrice}
        onModel={(price) => {
          form.newPrice = price;
        }}
      />
      {form.reasons.length > 1 && (
        <label>
          Motivo
          <select
            value={form.reason}
            onChange={({ currentTarget }) => {
              form.reason = currentTarget.value;
            }}
          >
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
