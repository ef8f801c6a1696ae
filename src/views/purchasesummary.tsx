import type { CartItem } from "../cart/CartItem";
import type { purchaseSummaryCtrl } from "../cart/purchaseSummaryCtrl";
import { formatMoney } from "../foundation/money";
import { CartRow } from "../widgets/cart/CartRow";
import { LongList } from "../widgets/LongList";
import { Screen } from "../widgets/Screen";

interface Props {
  ctrl: purchaseSummaryCtrl;
}

export default function PurchaseSummary({ ctrl }: Props) {
  const { cart, takesDiscount } = ctrl;
  return (
    <Screen
      title="Resumo da compra"
      footer={
        <>
          <div class="cart-discounts">
            Descontos: <b>{formatMoney(cart.totalDiscount)}</b>
          </div>
          <div class="bar">
            {takesDiscount && (
              <button type="button" onClick={() => ctrl.showDiscountsTypes()}>
                + Desconto cupom
              </button>
            )}
            <button type="submit" onClick={() => ctrl.doAction()}>
              Pagar
            </button>
          </div>
        </>
      }
    >
      <LongList items={cart.fiscalItems} row={(line) => <Line ctrl={ctrl} line={line} />} />
    </Screen>
  );
}

function Line({ ctrl, line }: Props & { line: CartItem }) {
  const { productDescription, totalValue, totalExhib } = line;
  return (
    <CartRow title={productDescription} details={{ "Código:": ctrl.app.fields.getItemDisplayCode(line) }}>
      <span class="amount">
        {totalValue > totalExhib && <s>{formatMoney(totalValue)}</s>}
        <strong>{formatMoney(totalExhib)}</strong>
      </span>
    </CartRow>
  );
}
