import type { BillingPaymentDocumentSearchCtrl } from "../../../../../billing/BillingPaymentDocumentSearchCtrl";
import { DocumentScreen } from "../../../../../widgets/DocumentScreen";

export default function BillingPaymentDocumentSearch({ ctrl }: { ctrl: BillingPaymentDocumentSearchCtrl }) {
  return (
    <DocumentScreen
      title="Pagamentos"
      label="CPF"
      action="CONFIRMAR"
      ctrl={ctrl}
      onSubmit={() => ctrl.doSearch()}
    />
  );
}
