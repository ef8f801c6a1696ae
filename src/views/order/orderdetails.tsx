import { startingQuantity } from "../../catalog/SaleInfo";
import type { Digits } from "../../foundation/BaseConfig";
import { dayAndTime } from "../../foundation/days";
import { formatDocument, formatPhone } from "../../foundation/documents";
import { MathUtils } from "../../foundation/MathUtils";
import { formatMoney } from "../../foundation/money";
import { lastDigits } from "../../foundation/values";
import type { OrderLine } from "../../order/Order";
import type { OrderSearchListCtrl } from "../../order/OrderSearchListCtrl";
import { quantityText } from "../../widgets/cart/quantityText";
import { Facts } from "../../widgets/Facts";
import { statusLabel } from "../../widgets/order/orderStatus";
import { Screen } from "../../widgets/Screen";

interface Props {
  ctrl: OrderSearchListCtrl;
}

export default function OrderDetails({ ctrl }: Props) {
  const { order } = ctrl;
  if (!order) return null;
  const {
    customer,
    fiscalItems,
    nsu,
    orderDate,
    orderNumber,
    status,
    terminalNumber,
    totalValue = 0,
  } = order;
  const { address, document, documentType, email, name } = customer ?? {};
  return (
    <Screen
      title="Informações do Pedido"
      onClose={() => ctrl.closeModal()}
      footer={(ctrl.mayResendPaymentLink(order) || ctrl.mayLoadOrder(order)) && <Actions ctrl={ctrl} />}
    >
      <Facts
        facts={{
          "N°": orderNumber,
          "CPF:": formatDocument(document, documentType),
          "Nome:": name,
          "E-mail:": email,
          "Telefone:": formatPhone(address?.phone),
          "Data:": dayAndTime(orderDate, true),
          "Terminal:": lastThree(terminalNumber),
          "NSU:": lastThree(nsu),
          "Valor Total:": formatMoney(totalValue),
          "Status Link de Pagamento:": ctrl.getFirstPaymentLinkDesc(order),
          "Status:": statusLabel(status),
        }}
      />
      <h2>Itens</h2>
      <ul class="rows">
        {(fiscalItems ?? []).map((line) => (
          <li key={line}>
            <Line ctrl={ctrl} line={line} />
          </li>
        ))}
      </ul>
    </Screen>
  );
}

function Line({ ctrl, line }: Props & { line: OrderLine }) {
  const { productType, saleUnit, totalExhib, totalValue = 0, unitValue = 0 } = line;
  const discount = MathUtils.subtract(totalValue, totalExhib ?? totalValue);
  return (
    <div>
      <b>{line.productDescription}</b>
      <br />
      Código: {ctrl.app.fields.getItemDisplayCode(line)} · Preço: {formatMoney(unitValue)}
      {productType === "MINIMUM_SALE_UNIT" &&
        ` · Embalagem: ${quantityText(startingQuantity(line), saleUnit)}`}
      {line.groupCode && ` · Agrup: ${line.groupCode}`}
      {discount > 0 && ` · Desconto: ${formatMoney(discount)}`}
    </div>
  );
}

function Actions({ ctrl }: Props) {
  const { order } = ctrl;
  if (!order) return null;
  return (
    <div class="bar">
      {ctrl.mayResendPaymentLink(order) && (
        <button type="button" onClick={() => ctrl.resendPaymentLink(order)}>
          Reenviar Link
        </button>
      )}
      {ctrl.mayLoadOrder(order) && (
        <button type="submit" onClick={() => ctrl.loadOrder(order)}>
          {ctrl.loadOrderLabel(order)}
        </button>
      )}
    </div>
  );
}

/** The last three digits. They are enough to find the sale in the store's own lists. */
function lastThree(number: Digits | undefined): string {
  return Number(number) ? lastDigits(number, 3) : "";
}
