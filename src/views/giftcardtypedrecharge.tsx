import { ArrowLeft } from "lucide-preact";
import type { GiftCardCtrl } from "../tender/giftcard/GiftCardCtrl";
import { bind, focus } from "../widgets/bind";
import { Screen } from "../widgets/Screen";

export default function GiftCardTypedRecharge({ ctrl }: { ctrl: GiftCardCtrl }) {
  const back = (
    <button type="button" aria-label="voltar" onClick={() => ctrl.goBack()}>
      <ArrowLeft />
    </button>
  );
  return (
    <Screen
      title="Cartão Presente"
      before={back}
      onSubmit={() => ctrl.search()}
      footer={
        <button type="submit" disabled={!ctrl.cardNumber}>
          Carregar agora
        </button>
      }
    >
      <label>
        Código do CPR
        <input {...bind(ctrl, "cardNumber")} ref={focus} inputMode="tel" autoComplete="off" />
      </label>
    </Screen>
  );
}
