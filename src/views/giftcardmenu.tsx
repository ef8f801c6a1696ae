import { CreditCard, Mail } from "lucide-preact";
import type { GiftCardMenuCtrl } from "../tender/giftcard/GiftCardMenuCtrl";
import { Screen } from "../widgets/Screen";
import "../themes/payment.css";

export default function GiftCardMenu({ ctrl }: { ctrl: GiftCardMenuCtrl }) {
  return (
    <Screen title="Cartão Presente">
      <ul class="methods">
        {ctrl.methods.map((method) => (
          <li key={method}>
            <button type="button" onClick={() => ctrl.choose(method)}>
              {method.id === "VIRTUAL_CARD" ? <Mail aria-hidden /> : <CreditCard aria-hidden />}{" "}
              {method.label}
            </button>
          </li>
        ))}
      </ul>
    </Screen>
  );
}
