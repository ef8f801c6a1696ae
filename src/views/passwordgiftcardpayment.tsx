import type { PasswordGiftCardPaymentCtrl } from "../tender/giftcard/PasswordGiftCardPaymentCtrl";
import { bind, secret } from "../widgets/bind";
import { Facts } from "../widgets/Facts";
import { TextField } from "../widgets/fields/TextField";
import { Screen } from "../widgets/Screen";

export default function PasswordGiftCardPayment({ ctrl }: { ctrl: PasswordGiftCardPaymentCtrl }) {
  return (
    <Screen
      title="Cartão Presente"
      onSubmit={() => ctrl.authorise()}
      action="Seguir"
      disabled={!ctrl.password}
    >
      <Facts facts={{ "Número do Cartão:": ctrl.cardNumber }} />
      <TextField
        label="Senha"
        {...bind(ctrl, "password")}
        takesFocus
        {...secret}
        inputMode="tel"
        placeholder="Informe a senha do Cartão Presente"
        style={{ fontSize: "0.9rem" }}
      />
    </Screen>
  );
}
