import type { RFIDTypedTransactionTagDeactivationCtrl } from "../../../../../postsale/alarm/RFIDTypedTransactionTagDeactivationCtrl";
import { FlowBack } from "../../../../../widgets/FlowBack";
import { SaleKeyFields } from "../../../../../widgets/SaleKeyFields";
import { Screen } from "../../../../../widgets/Screen";

interface Props {
  ctrl: RFIDTypedTransactionTagDeactivationCtrl;
}

export default function RFIDTypedTransactionTagDeactivation({ ctrl }: Props) {
  const { form } = ctrl;
  return (
    <Screen
      title="Desativação RFID"
      before={<FlowBack app={ctrl.app} />}
      onSubmit={() => form.search()}
      footer={
        <button type="submit" disabled={!form.isComplete}>
          Avançar
        </button>
      }
    >
      <SaleKeyFields form={form} />
    </Screen>
  );
}
