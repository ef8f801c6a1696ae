import type { RFIDDocumentTransactionTagDeactivationCtrl } from "../../../../../postsale/alarm/RFIDDocumentTransactionTagDeactivationCtrl";
import { DocumentScreen } from "../../../../../widgets/DocumentScreen";

interface Props {
  ctrl: RFIDDocumentTransactionTagDeactivationCtrl;
}

export default function RFIDDocumentTransactionTagDeactivation({ ctrl }: Props) {
  return (
    <DocumentScreen
      title="Desativação RFID"
      label="Informe abaixo o CPF do cliente"
      action="CONFIRMAR"
      ctrl={ctrl}
      onSubmit={() => ctrl.search()}
    />
  );
}
