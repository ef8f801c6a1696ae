import type { PasswordGiftCardPaymentCtrl } from "../tender/giftcard/PasswordGiftCardPaymentCtrl";
import { bind, focus, secret } from "../widgets/bind";
import { Facts } from "../widgets/Facts";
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
      <label>
        Senha
        <input
          {...bind(ctrl, "password")}
          ref={focus}
          {...secret}
          inputMode="tel"
          placeholder="Informe a senha do Cartão Presente"
          style={{ fontSize: "0.9rem" }}
        />
      </label>
    </Screen>
  );
}
