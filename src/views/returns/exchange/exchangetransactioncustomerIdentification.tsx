import type { ExchangeTransactionCustomerIdentificationCtrl } from "../../../postsale/exchange/ExchangeTransactionCustomerIdentificationCtrl";
import { focusFirst } from "../../../widgets/bind";
import { FlowBack } from "../../../widgets/FlowBack";
import { DocumentField } from "../../../widgets/fields/DocumentField";
import { Screen } from "../../../widgets/Screen";

interface Props {
  ctrl: ExchangeTransactionCustomerIdentificationCtrl;
}

export default function ExchangeTransactionCustomerIdentification({ ctrl }: Props) {
  const { app, document } = ctrl;
  return (
    <Screen
      title="Troca"
      before={<FlowBack app={app} />}
      onSubmit={() => ctrl.goNext()}
      footer={
        <button type="submit" disabled={document.state !== "valid"}>
          SEGUIR
        </button>
      }
    >
      <div ref={focusFirst}>
        <DocumentField entry={document} label="CPF de quem recebe o vale troca" />
      </div>
    </Screen>
  );
}
