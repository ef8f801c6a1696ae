import { Store } from "lucide-preact";
import type { ShowroomingFulfillmentsCtrl } from "../../order/showrooming/ShowroomingFulfillmentsCtrl";
import { ChosenFreight, Destination, Pickups, Shipments } from "../../widgets/order/FreightOffers";
import { SaleLine } from "../../widgets/order/SaleLine";
import { Screen } from "../../widgets/Screen";

export default function ShowroomingFulfillments({ ctrl }: { ctrl: ShowroomingFulfillmentsCtrl }) {
  const { app, cart, freightSelected, isPickup, pickups, shipments, showsStores } = ctrl;
  return (
    <Screen
      title={app.configService.config.business.showrooming_label}
      onSubmit={() => ctrl.openModal()}
      action="Confirmar Dados do Cliente"
      disabled={!freightSelected}
    >
      <Destination isPickup={isPickup} zipCode={cart.deliveryAddress.zipCode} />
      <Shipments
        app={app}
        offers={shipments}
        chosen={freightSelected}
        choose={(shipment) => ctrl.selectFreightDeliveryShipment(shipment)}
      />
      {pickups.length > 0 && (
        <div class="stack">
          <button type="button" aria-expanded={showsStores} onClick={() => ctrl.toggleStores()}>
            <Store /> Loja
          </button>
        </div>
      )}
      {showsStores && (
        <Pickups app={app} offers={pickups} choose={(pickup) => ctrl.selectFreightDeliveryPickup(pickup)} />
      )}
      {freightSelected && <ChosenFreight app={app} freight={freightSelected} />}
      <ul class="rows">
        {cart.fiscalItems
          .filter(({ showrooming }) => showrooming)
          .map((line) => (
            <li key={line}>
              <SaleLine app={app} line={line} codeLabel="Cód.:" />
            </li>
          ))}
      </ul>
    </Screen>
  );
}
