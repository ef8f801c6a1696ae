import { formatMoney } from "../../foundation/money";
import type { MobileRechargePhoneNumberCtrl } from "../../servicesale/MobileRechargePhoneNumberCtrl";
import { bindDigits, focusFirst } from "../../widgets/bind";
import { MaskedField } from "../../widgets/fields/MaskedField";
import { Screen } from "../../widgets/Screen";

const PATTERN = "(99)99999-9999";

export default function MobileRechargePhoneNumber({ ctrl }: { ctrl: MobileRechargePhoneNumberCtrl }) {
  return (
    <Screen
      title={ctrl.option.description}
      onSubmit={() => ctrl.confirm()}
      action="Confirmar"
      disabled={!ctrl.canConfirm}
    >
      <p>
        Valor: <b>{formatMoney(ctrl.option.value)}</b>
      </p>
      <div ref={focusFirst}>
        <MaskedField label="Número do telefone" pattern={PATTERN} {...bindDigits(ctrl, "phoneNumber")} />
        <MaskedField label="Confirmação do número" pattern={PATTERN} {...bindDigits(ctrl, "confirmation")} />
      </div>
    </Screen>
  );
}
