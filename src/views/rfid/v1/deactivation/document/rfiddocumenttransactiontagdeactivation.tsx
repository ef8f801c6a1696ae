import type { RFIDDocumentTransactionTagDeactivationCtrl } from "../../../../../postsale/alarm/RFIDDocumentTransactionTagDeactivationCtrl";
import { focusFirst } from "../../../../../widgets/bind";
import { FlowBack } from "../../../../../widgets/FlowBack";
import { DocumentField } from "../../../../../widgets/fields/DocumentField";
import { Screen } from "../../../../../widgets/Screen";

interface Props {
  ctrl: RFIDDocumentTransactionTagDeactivationCtrl;
}

export default function RFIDDocumentTransactionTagDeactivation({ ctrl }: Props) {
  const { document } = ctrl;
  return (
    <Screen
      title="Desativação RFID"
      before={<FlowBack app={ctrl.app} />}
      onSubmit={() => ctrl.search()}
      footer={
        <button type="submit" disabled={document.state !== "valid"}>
          CONFIRMAR
        </button>
      }
    >
      <div ref={focusFirst}>
        <DocumentField entry={document} label="Informe abaixo o CPF do cliente" />
      </div>
    </Screen>
  );
}
