import type { ExchangeTransactionCouponsCtrl } from "../../../postsale/exchange/ExchangeTransactionCouponsCtrl";
import { FlowBack } from "../../../widgets/FlowBack";
import { SaleChoice } from "../../../widgets/SaleChoice";
import { Screen } from "../../../widgets/Screen";

export default function ExchangeTransactionCoupons({ ctrl }: { ctrl: ExchangeTransactionCouponsCtrl }) {
  const { app, params, sales } = ctrl;
  return (
    <Screen title="Cupons" before={<FlowBack app={app} />}>
      <SaleChoice
        customer={params.searchCustomer}
        sales={sales}
        isNumeric={app.fields.productCodeType === "numeric"}
        choose={(sale) => ctrl.goNext(sale)}
      />
    </Screen>
  );
}
