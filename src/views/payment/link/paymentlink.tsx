import type { PaymentLinkCtrl } from "../../../tender/link/PaymentLinkCtrl";
import { LinkProgress } from "../../../widgets/LinkProgress";
import { Screen } from "../../../widgets/Screen";

export default function PaymentLink({ ctrl }: { ctrl: PaymentLinkCtrl }) {
  // Invisible until the customer can pay. The buttons keep their place.
  const actions = !ctrl.isAutomatic && (
    <div class="stack" style={ctrl.isActive ? undefined : "visibility: hidden"}>
      <button type="button" disabled={ctrl.disableCopyButton} onClick={() => ctrl.copyToClipboard()}>
        Copiar link
      </button>
      <button type="submit" disabled={ctrl.disableActionButton} onClick={() => ctrl.createOrder()}>
        {ctrl.actionLabel}
      </button>
    </div>
  );
  return (
    <Screen title="Link de Pagamento" footer={actions}>
      <LinkProgress message={ctrl.loadingMessage} isBusy={!ctrl.completed} isCopied={ctrl.isCopied} />
    </Screen>
  );
}
