import type { OrderDocumentSearchCtrl } from "../../order/OrderDocumentSearchCtrl";
import { DocumentScreen } from "../../widgets/DocumentScreen";

export default function OrderDocumentSearch({ ctrl }: { ctrl: OrderDocumentSearchCtrl }) {
  return (
    <DocumentScreen
      title="Consulta de Pedidos"
      label="Informe o CPF do cliente"
      action="Pesquisar"
      ctrl={ctrl}
      onSubmit={() => ctrl.search()}
    />
  );
}
