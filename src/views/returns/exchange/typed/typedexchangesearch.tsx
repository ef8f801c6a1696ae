import type { TypedExchangeCtrl } from "../../../../postsale/exchange/TypedExchangeCtrl";
import { SaleKeyScreen } from "../../../../widgets/SaleKeyScreen";

export default function TypedExchange({ ctrl }: { ctrl: TypedExchangeCtrl }) {
  return <SaleKeyScreen title="Troca com Cupom" ctrl={ctrl} />;
}
