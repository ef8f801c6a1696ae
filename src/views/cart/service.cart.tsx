import type { CartCtrl } from "../../cart/CartCtrl";
import type { ServiceItem } from "../../cart/SaleCart";
import { serviceTitle } from "../../cart/serviceTitle";
import { APP_NAME_DESC } from "../../foundation/AppFields";
import { formatMoney } from "../../foundation/money";
import { CartCustomer } from "../../widgets/cart/CartCustomer";
import { CartRow } from "../../widgets/cart/CartRow";
import { Screen } from "../../widgets/Screen";

interface Props {
  ctrl: CartCtrl;
}

/** The cart for recharges and gift cards. */
export default function ServiceCart({ ctrl }: Props) {
  return (
    <Screen title={APP_NAME_DESC} footer={<Footer ctrl={ctrl} />}>
      <h2>Carrinho</h2>
      <CartCustomer ctrl={ctrl} unknown="Cliente não identificado!" />
      <ul class="rows">
        {ctrl.cart.serviceItems.map((service) => (
          <li key={service}>
            <Service ctrl={ctrl} service={service} />
          </li>
        ))}
      </ul>
    </Screen>
  );
}

function Service({ ctrl, service }: Props & { service: ServiceItem }) {
  const { operationType, authorizerCode, documentNumber, value } = service;
  const title = serviceTitle(service);
  const amount = formatMoney(value);
  const options = [{ label: "Remover", open: () => ctrl.removeItem(service) }];
  return (
    <CartRow
      title={title}
      details={{
        "Número:": operationType === "VIRTUAL_GIFT_CARD_RELOAD" ? authorizerCode : documentNumber,
        "Preço:": amount,
      }}
      onOptions={() => ctrl.showOptions(title, amount, options)}
    >
      <span class="amount">
        <strong>{amount}</strong>
      </span>
    </CartRow>
  );
}

function Footer({ ctrl }: Props) {
  const isValid = ctrl.app.cartService.isCartValid();
  return (
    <div class="stack">
      {ctrl.app.cartService.getCurrentServiceOperationType() === "GIFT_CARD_RELOAD" && (
        <div class="bar">
          <button type="button" onClick={() => ctrl.doNewOperation()}>
            Nova Recarga
          </button>
          <button type="button" disabled={!isValid} onClick={() => ctrl.cancelOperation()}>
            Canc. Recargas
          </button>
        </div>
      )}
      <button type="submit" disabled={!isValid} onClick={() => ctrl.payOrder()}>
        Efetuar pagamento
      </button>
    </div>
  );
}
