import type { SitefPaymentLinkCtrl } from "../../../tender/link/SitefPaymentLinkCtrl";
import { LinkProgress } from "../../../widgets/LinkProgress";
import { Screen } from "../../../widgets/Screen";

export default function SitefPaymentLink({ ctrl }: { ctrl: SitefPaymentLinkCtrl }) {
  const { completed, countDown, isCopied, loadingMessage } = ctrl;
  // Invisible until the customer can pay. The buttons keep their place.
  const actions = (
    <div class="stack" style={completed ? undefined : "visibility: hidden"}>
      <button type="button" onClick={() => ctrl.copyToClipboard()}>
        Copiar link
      </button>
      <button type="submit" onClick={() => ctrl.startNewSale()}>
        Nova Venda {countDown > 0 && `(${countDown})`}
      </button>
    </div>
  );
  return (
    <Screen title="Link de Pagamento" footer={actions}>
      <LinkProgress message={loadingMessage} isBusy={!completed} isCopied={isCopied} />
    </Screen>
  );
}
