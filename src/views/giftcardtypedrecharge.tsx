import type { GiftCardCtrl } from "../tender/giftcard/GiftCardCtrl";
import { BackButton } from "../widgets/BackButton";
import { bind } from "../widgets/bind";
import { TextField } from "../widgets/fields/TextField";
import { Screen } from "../widgets/Screen";

export default function GiftCardTypedRecharge({ ctrl }: { ctrl: GiftCardCtrl }) {
  const back = <BackButton onClick={() => ctrl.goBack()} />;
  return (
    <Screen
      title="Cartão Presente"
      before={back}
      onSubmit={() => ctrl.search()}
      action="Carregar agora"
      disabled={!ctrl.cardNumber}
    >
      <TextField label="Código do CPR" {...bind(ctrl, "cardNumber")} takesFocus inputMode="tel" />
    </Screen>
  );
}
