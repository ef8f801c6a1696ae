import type { VoucherPaymentCtrl } from "../tender/voucher/VoucherPaymentCtrl";
import { BackButton } from "../widgets/BackButton";
import { bind, focus } from "../widgets/bind";
import { Screen } from "../widgets/Screen";

export default function VoucherPayment({ ctrl }: { ctrl: VoucherPaymentCtrl }) {
  const back = <BackButton onClick={() => ctrl.goBack()} />;
  return (
    <Screen
      title={`Buscar ${ctrl.label}`}
      before={back}
      onSubmit={() => ctrl.useVoucher()}
      action="SEGUIR"
      disabled={!ctrl.voucherCode}
    >
      <input
        {...bind(ctrl, "voucherCode")}
        ref={focus}
        inputMode="tel"
        autoComplete="off"
        aria-label={`Código do ${ctrl.label}`}
        placeholder={`Código do ${ctrl.label}`}
      />
    </Screen>
  );
}
