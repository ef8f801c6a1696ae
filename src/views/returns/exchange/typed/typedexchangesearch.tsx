import type { TypedExchangeCtrl } from "../../../../postsale/exchange/TypedExchangeCtrl";
import { FlowBack } from "../../../../widgets/FlowBack";
import { SaleKeyFields } from "../../../../widgets/SaleKeyFields";
import { Screen } from "../../../../widgets/Screen";

export default function TypedExchange({ ctrl }: { ctrl: TypedExchangeCtrl }) {
  const { app, form } = ctrl;
  return (
    <Screen
      title="Troca com Cupom"
      before={<FlowBack app={app} />}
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
