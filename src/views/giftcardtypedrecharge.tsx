import type { GiftCardCtrl } from "../tender/giftcard/GiftCardCtrl";
import { BackButton } from "../widgets/BackButton";
import { bind, focus } from "../widgets/bind";
import { Screen } from "../widgets/Screen";

export default function GiftCardTypedRecharge({ ctrl }: { ctrl: GiftCardCtrl }) {
  const back = <BackButton onClick={() => ctrl.goBack()} />;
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
