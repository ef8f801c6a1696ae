import type { OrderDocumentSearchCtrl } from "../../order/OrderDocumentSearchCtrl";
import { focusFirst } from "../../widgets/bind";
import { FlowBack } from "../../widgets/FlowBack";
import { DocumentField } from "../../widgets/fields/DocumentField";
import { Screen } from "../../widgets/Screen";

export default function OrderDocumentSearch({ ctrl }: { ctrl: OrderDocumentSearchCtrl }) {
  const { document } = ctrl;
  return (
    <Screen
      title="Consulta de Pedidos"
      before={<FlowBack app={ctrl.app} />}
      onSubmit={() => ctrl.search()}
      footer={
        <button type="submit" disabled={document.state !== "valid"}>
          Pesquisar
        </button>
      }
    >
      <div ref={focusFirst}>
        <DocumentField entry={document} label="Informe o CPF do cliente" />
      </div>
    </Screen>
  );
}
