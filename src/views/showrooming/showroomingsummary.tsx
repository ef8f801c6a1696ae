import type { CartItem } from "../../cart/CartItem";
import { formatDocument } from "../../foundation/documents";
import type { ShowroomingSummaryCtrl } from "../../order/showrooming/ShowroomingSummaryCtrl";
import { Facts } from "../../widgets/Facts";
import { ChosenFreight, Destination } from "../../widgets/order/FreightOffers";
import { SaleLine } from "../../widgets/order/SaleLine";
import { Screen } from "../../widgets/Screen";

interface Props {
  ctrl: ShowroomingSummaryCtrl;
}

export default function ShowroomingSummary({ ctrl }: Props) {
  const { app, cart, freightSelected: freight } = ctrl;
  const { document, documentType, email, name } = cart.customer ?? {};
  return (
    <Screen
      title="Resumo do Pedido"
      footer={
        <div class="bar">
          {ctrl.offersOrder && (
            <button type="button" onClick={() => ctrl.createOrder()}>
              Gerar Pedido
            </button>
          )}
          <button type="submit" onClick={() => ctrl.payOrder()}>
            Pagamento
          </button>
        </div>
      }
    >
      <Facts
        facts={{
          "Cliente:": name,
          [`Documento (${documentType}):`]: formatDocument(document, documentType),
          "E-mail:": email,
        }}
      />
      <Lines
        ctrl={ctrl}
        lines={cart.fiscalItems.filter(({ showrooming }) => !showrooming)}
        codeLabel="Código:"
      />
      <Destination isPickup={freight.type === "PICKUP"} zipCode={cart.deliveryAddress.zipCode} />
      <Lines
        ctrl={ctrl}
        lines={cart.fiscalItems.filter(({ showrooming }) => showrooming)}
        codeLabel="Código.:"
        showsQuantity
      />
      <ChosenFreight app={app} freight={freight} />
    </Screen>
  );
}

interface LinesProps extends Props {
  lines: CartItem[];
  codeLabel: string;
  showsQuantity?: boolean;
}

function Lines({ ctrl: { app }, lines, ...more }: LinesProps) {
  return (
    <ul class="rows">
      {lines.map((line) => (
        <li key={line}>
          <SaleLine app={app} line={line} {...more} />
        </li>
      ))}
    </ul>
  );
}
