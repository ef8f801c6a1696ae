import type { FreightQuote, Shipment } from "../../../src/order/FreightService";
import type { BackOffice } from "../BackOffice";
import { type Routes, sameNumber } from "../calls";

const express = { id: "E1", method: "Entrega expressa", price: 25.9, time: 2 };
const economic = { id: "E2", method: "Entrega econômica", price: 0, time: 7 };

/** The price of this way of delivery. Goods that the customer collects cost nothing more. */
export function freightOf(way: { id: string } | undefined): number {
  return [express, economic].find(({ id }) => id === way?.id)?.price ?? 0;
}

/** Ways of delivery, by the customer's address. He may also collect the goods in any other store that has some. */
export function freight(routes: Routes, office: BackOffice): void {
  const quote = (storeNumber: unknown, shipments: Shipment[]): FreightQuote[] => {
    const stores = office.data.stores.filter(
      ({ number, stock }) => stock && !sameNumber(number, storeNumber),
    );
    const pickups = stores.map(({ address, name, number }) => ({
      id: `L${number}`,
      time: 3,
      store: { name, address },
    }));
    return [{ quoteId: "F1", groups: [{ groupId: "group01", shipments, pickups }] }];
  };

  routes.post("/v1/freight/search/store/list", (call) => call.json(quote(call.var.body.storeNumber, [])));
  routes.post("/v1/freight/search/zipcode/list", (call) => {
    const { destinationZipcode, storeNumber } = call.var.body;
    const region = Number(`${destinationZipcode}`[0]);
    if (region === 9) return call.json([]);
    return call.json(quote(storeNumber, region < 4 ? [express, economic] : [economic]));
  });
}
