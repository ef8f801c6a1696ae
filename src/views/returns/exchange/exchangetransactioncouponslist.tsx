import type { ExchangeTransactionCouponsCtrl } from "../../../postsale/exchange/ExchangeTransactionCouponsCtrl";
import { SaleChoice } from "../../../widgets/SaleChoice";
import { Screen } from "../../../widgets/Screen";

export default function ExchangeTransactionCoupons({ ctrl }: { ctrl: ExchangeTransactionCouponsCtrl }) {
  const { app, params, sales } = ctrl;
  return (
    <Screen title="Cupons">
      <SaleChoice
        app={app}
        customer={params.searchCustomer}
        sales={sales}
        choose={(sale) => ctrl.goNext(sale)}
      />
    </Screen>
  );
}
