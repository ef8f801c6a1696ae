import { ArrowLeft } from "lucide-preact";
import type { ComponentChildren } from "preact";
import type { PasswordPayment as Ctrl } from "../tender/PasswordPayment";
import { CardReader } from "./CardReader";
import { Screen } from "./Screen";

interface Props {
  ctrl: Ctrl<unknown>;
  /** Stands under the picture. */
  label: string;
  /** The picture. */
  children: ComponentChildren;
}

/** The screen of every card whose password is typed here. */
export function PasswordPayment({ ctrl, label, children }: Props) {
  const back = (
    <button type="button" aria-label="voltar" disabled={ctrl.isUnderWay} onClick={() => ctrl.goBack()}>
      <ArrowLeft />
    </button>
  );
  return (
    <Screen title="Pagamento" before={back}>
      <CardReader dialogue={ctrl.dialogue} label={label}>
        {children}
      </CardReader>
    </Screen>
  );
}
