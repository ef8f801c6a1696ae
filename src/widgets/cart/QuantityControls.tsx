import type { CartCtrl } from "../../cart/CartCtrl";
import { type CartItem, HIGHEST_QUANTITY } from "../../cart/CartItem";
import { isForItsUnits } from "../../discount/given";
import { refuseScans } from "../fields/refuseScans";
import { quantityText } from "./quantityText";

interface Props {
  ctrl: CartCtrl;
  line: CartItem;
}

/** Changes a product's quantity: by one, or to a typed number. */
export function QuantityControls({ ctrl, line }: Props) {
  const { productDescription, displayQuantity } = line;
  const fixed = ctrl.isQuantityFixed(line);
  return (
    <span class="quantity">
      <button
        type="button"
        aria-label={`Menos ${productDescription}`}
        disabled={fixed || displayQuantity <= 1}
        onClick={() => ctrl.decrementInCart(line)}
      >
        −
      </button>
      <input
        inputMode="numeric"
        aria-label={`Quantidade de ${productDescription}`}
        autoComplete="off"
        value={displayQuantity ? quantityText(displayQuantity) : ""}
        disabled={fixed}
        onFocus={({ currentTarget }) => {
          currentTarget.select();
          ctrl.markAsProcessingTotalValue(line);
        }}
        onBeforeInput={refuseScans}
        onInput={({ currentTarget }) => {
          ctrl.typeQuantity(line, currentTarget.value);
          // Only whole numbers can be typed. Otherwise the decimals would join them, and 12,5 would be 125.
          if (!/[,.]$/.test(currentTarget.value)) return;
          currentTarget.blur();
          // The caret stays in a field that has lost the focus, and a phone's keyboard would go on typing there.
          getSelection()?.removeAllRanges();
        }}
        onKeyDown={({ key, currentTarget }) => key === "Enter" && currentTarget.blur()}
        onBlur={() => ctrl.updateQuantityInCart()}
      />
      <button
        type="button"
        aria-label={`Mais ${productDescription}`}
        disabled={fixed || displayQuantity >= HIGHEST_QUANTITY || isForItsUnits(line)}
        onClick={() => ctrl.incrementInCart(line)}
      >
        +
      </button>
    </span>
  );
}
