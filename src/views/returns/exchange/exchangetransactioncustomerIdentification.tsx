import type { ExchangeTransactionCustomerIdentificationCtrl } from "../../../postsale/exchange/ExchangeTransactionCustomerIdentificationCtrl";
import { DocumentScreen } from "../../../widgets/DocumentScreen";

interface Props {
  ctrl: ExchangeTransactionCustomerIdentificationCtrl;
}

export default function ExchangeTransactionCustomerIdentification({ ctrl }: Props) {
  return (
    <DocumentScreen
      title="Troca"
      label="CPF de quem recebe o vale troca"
      action="SEGUIR"
      ctrl={ctrl}
      onSubmit={() => ctrl.goNext()}
    />
  );
}
