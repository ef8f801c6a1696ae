import { ArrowRight, Check } from "lucide-preact";
import type { covenantidentificationCtrl } from "../tender/covenant/covenantidentificationCtrl";
import { bind, focus } from "../widgets/bind";
import { Screen } from "../widgets/Screen";

export default function CovenantIdentification({ ctrl }: { ctrl: covenantidentificationCtrl }) {
  return (
    <Screen
      title="Convênio"
      onSubmit={() => ctrl.confirm()}
      footer={
        <button type="submit" disabled={!ctrl.canConfirm}>
          {ctrl.asksPassword ? <ArrowRight /> : <Check />} Confirmar
        </button>
      }
    >
      <label>
        Identificação Conveniado
        <input {...bind(ctrl, "userLogin")} ref={focus} inputMode="tel" maxLength={30} autoComplete="off" />
      </label>
    </Screen>
  );
}
