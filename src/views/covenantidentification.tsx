import { ArrowRight, Check } from "lucide-preact";
import type { covenantidentificationCtrl } from "../tender/covenant/covenantidentificationCtrl";
import { bind } from "../widgets/bind";
import { TextField } from "../widgets/fields/TextField";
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
      <TextField
        label="Identificação Conveniado"
        {...bind(ctrl, "userLogin")}
        takesFocus
        inputMode="tel"
        maxLength={30}
      />
    </Screen>
  );
}
