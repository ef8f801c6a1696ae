import type { PaymentlinkCustomerConfirmationCtrl } from "../../../tender/link/PaymentlinkCustomerConfirmationCtrl";
import { bind, bindDigits } from "../../../widgets/bind";
import { FormBar } from "../../../widgets/FormBar";
import { MaskedField } from "../../../widgets/fields/MaskedField";
import { Screen } from "../../../widgets/Screen";

export default function PaymentLinkRecipient({ ctrl }: { ctrl: PaymentlinkCustomerConfirmationCtrl }) {
  return (
    <Screen
      title="Link de Pagamento"
      onSubmit={() => ctrl.confirm()}
      footer={<FormBar disabled={!ctrl.isValid} onCancel={() => ctrl.cancel()} />}
    >
      <label>
        Forma de envio do Link
        <select {...bind(ctrl, "mean")} disabled={ctrl.means.length < 2}>
          {ctrl.means.map((mean) => (
            <option key={mean}>{mean}</option>
          ))}
        </select>
      </label>
      <MaskedField
        label="Confirme o celular para envio do link"
        pattern="(99) 9 9999-9999"
        {...bindDigits(ctrl, "phoneNumber")}
      />
    </Screen>
  );
}
