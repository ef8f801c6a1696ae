import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";
import type { FreightQuote } from "../FreightService";
import { CustomerDataModal } from "./CustomerDataModal";
import { type FreightSelection, type PickupOffer, pickupsOf, shipmentsOf } from "./FreightSelection";

interface Params {
  freightQuote?: FreightQuote[];
}

/** Lets the operator choose one shipment or one store for all products that the customer doesn't take along. */
export class ShowroomingFulfillmentsCtrl {
  readonly shipments: FreightSelection[];
  readonly pickups: PickupOffer[];
  freightSelected: FreightSelection | undefined;
  /** Whether the customer picks the products up. At first this is what he chose for the search. */
  isPickup: boolean;
  /** Whether the list of stores is open. */
  showsStores: boolean;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    { freightQuote = [] }: Params,
  ) {
    this.shipments = shipmentsOf(freightQuote);
    this.pickups = pickupsOf(freightQuote);
    this.isPickup = this.cart.showroomingInfo.searchOption === "pickup_in_store";
    const groups = freightQuote.map((quote) => quote.groups?.[0]);
    const first = groups.find((group) => group?.pickups?.length || group?.shipments?.length);
    this.showsStores = Boolean(first && !first.shipments?.length);
  }

  get cart() {
    return this.app.cartService.cart;
  }

  selectFreightDeliveryShipment(shipment: FreightSelection): void {
    this.choose(shipment);
    this.app.cartService.updateFreightValue(shipment.price ?? 0);
  }

  /** The sale keeps the choice without what only the list of stores needs. */
  selectFreightDeliveryPickup({ store, showsMap, ...pickup }: PickupOffer): void {
    this.choose(pickup);
    this.app.cartService.removeFreightValue();
  }

  /** Opens or closes the list of stores. Opening it cancels an earlier choice. */
  toggleStores(): void {
    this.showsStores = !this.showsStores;
    if (!this.showsStores) return;
    this.freightSelected = undefined;
    this.app.cartService.removeFreightValue();
  }

  /** Asks for the address of the delivery or of the customer who picks up. Then the sale can be ordered or paid. */
  async openModal(): Promise<void> {
    const { app, cart, freightSelected, visit } = this;
    if (!freightSelected) return;
    const isPickup = freightSelected.type === "PICKUP";
    const address = await visit.here(new CustomerDataModal(app, visit, isPickup).open());
    if (!address) return;
    if (!isPickup) cart.deliveryAddress = address;
    else if (cart.customer) cart.customer.address = address;
    await app.utilService.navigateWithoutHistory("calderine.showroomingsummary", { freightSelected });
  }

  private choose(freight: FreightSelection): void {
    this.freightSelected = freight;
    this.isPickup = freight.type === "PICKUP";
    this.showsStores = false;
  }
}
