import type { BillingPaymentDocumentSearchCtrl } from "../../../../../billing/BillingPaymentDocumentSearchCtrl";
import { focusFirst } from "../../../../../widgets/bind";
import { FlowBack } from "../../../../../widgets/FlowBack";
import { DocumentField } from "../../../../../widgets/fields/DocumentField";
import { Screen } from "../../../../../widgets/Screen";

export default function BillingPaymentDocumentSearch({ ctrl }: { ctrl: BillingPaymentDocumentSearchCtrl }) {
  return (
    <Screen
      title="Pagamentos"
      before={<FlowBack app={ctrl.app} />}
      onSubmit={() => ctrl.doSearch()}
      footer={
        <button type="submit" disabled={ctrl.document.state !== "valid"}>
          CONFIRMAR
        </button>
      }
    >
      <div ref={focusFirst}>
        <DocumentField entry={ctrl.document} label="CPF" />
      </div>
    </Screen>
  );
}
