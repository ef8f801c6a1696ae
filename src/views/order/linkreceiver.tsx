import type { LinkResend } from "../../order/LinkResend";
import { bind, bindDigits } from "../../widgets/bind";
import { MaskedField } from "../../widgets/fields/MaskedField";

export default function LinkReceiver({ ctrl }: { ctrl: LinkResend }) {
  return (
    <>
      <label>
        Forma de Envio
        <select {...bind(ctrl, "mean")} disabled={ctrl.means.length < 2}>
          {ctrl.means.map((mean) => (
            <option key={mean}>{mean}</option>
          ))}
        </select>
      </label>
      <MaskedField label="Confirme o Celular" pattern="(99) 9 9999-9999" {...bindDigits(ctrl, "phone")} />
    </>
  );
}
