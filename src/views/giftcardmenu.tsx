import type { GiftCardMenuCtrl } from "../tender/giftcard/GiftCardMenuCtrl";
import { EntryList } from "../widgets/EntryList";
import { Screen } from "../widgets/Screen";

export default function GiftCardMenu({ ctrl }: { ctrl: GiftCardMenuCtrl }) {
  const entries = ctrl.methods.map((method) => ({
    label: method.label,
    icon: method.icon,
    onClick: () => ctrl.choose(method),
  }));
  return (
    <Screen title="Cartão Presente">
      <EntryList entries={entries} />
    </Screen>
  );
}
