import { Radio, Trash2 } from "lucide-preact";
import type { CartCtrl } from "../../cart/CartCtrl";
import type { CartItem } from "../../cart/CartItem";
import { formatMoney } from "../../foundation/money";
import { productPrice } from "../productPrice";
import { CartRow } from "./CartRow";
import { LineServices } from "./LineServices";
import { QuantityControls } from "./QuantityControls";
import { quantityText } from "./quantityText";
import { sellerText } from "./sellerText";

interface Props {
  ctrl: CartCtrl;
  line: CartItem;
}

/** A product of the sale. */
export function CartLine({ ctrl, line }: Props) {
  const { business } = ctrl;
  const { productDescription, productType, quantitySold, saleUnit, epcTag, totalExhib, orderNumber } = line;
  const isMultiplied = business.item_multiplication_enabled === true;
  // Otherwise the field beside it shows the quantity.
  const isCounted = productType === "MINIMUM_SALE_UNIT" || (!isMultiplied && quantitySold !== 1);
  const amount = formatMoney(isMultiplied ? totalExhib : totalExhib - loyaltyValue(line));
  const options = ctrl.lineOptions(line);
  return (
    <CartRow
      title={productDescription}
      details={detailsOf(ctrl, line)}
      onOptions={options.length ? () => ctrl.showOptions(productDescription, amount, options) : undefined}
      shortcut={
        business.product_remove_shortcut_on_the_cart_screen_enabled === true &&
        !orderNumber && (
          <button
            type="button"
            aria-label={`Remover ${productDescription}`}
            onClick={() => ctrl.removeItem(line)}
          >
            <Trash2 />
          </button>
        )
      }
      after={<LineServices ctrl={ctrl} line={line} />}
    >
      {isMultiplied && <QuantityControls ctrl={ctrl} line={line} />}
      {epcTag && <Radio aria-label="Etiqueta RFID" />}
      <span class="amount">
        {isCounted && `${quantityText(quantitySold, saleUnit)} =`}
        <strong>{amount}</strong>
      </span>
    </CartRow>
  );
}

function detailsOf({ app, business }: CartCtrl, line: CartItem) {
  const { minimumSaleUnit = 1, saleUnit, seller } = line;
  const { points = Number.NaN } = line.loyaltyData ?? {};
  const discounts = [line.totalValue - line.totalExhib, loyaltyValue(line)].filter((value) => value > 0);
  return {
    "Código:": app.fields.getItemDisplayCode(line),
    "Preço:": productPrice(line),
    "Embalagem:": line.productType === "MINIMUM_SALE_UNIT" && quantityText(minimumSaleUnit, saleUnit),
    "Desconto:": discounts.map((value) => formatMoney(value)).join(" + "),
    "*Produto não acumula pontos": points <= 0,
    [`*Produto acumula ${points} pontos`]: points > 0,
    "Pedido:": line.orderNumber,
    "Ped. externo:": line.externalOrderCode,
    "Agrup:": line.groupCode,
    "Lote:": line.batchCode,
    "Vendedor:": seller && sellerText(seller),
    "Entrega:": line.showrooming && business.showrooming_label,
  };
}

function loyaltyValue({ loyaltyData }: CartItem): number {
  return Math.max(0, loyaltyData?.value ?? 0);
}
