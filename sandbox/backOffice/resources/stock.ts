import { isDeepStrictEqual } from "node:util";
import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";
import type { Reservation } from "../seed";
import { unitsOf } from "./donations";

/** The stock of the stores. Units with an IMEI or ICCID can be reserved for a sale. */
export function stock(routes: Routes, office: BackOffice): void {
  const isReserved = (uuid: string) =>
    office.data.reservations.some(({ products }) => products.some((unit) => unit.uuid === uuid));

  routes.post("/v1/products/inventory/lookup", (call) => {
    const { productCode } = call.var.body;
    const productInventories = office.data.stores.map(({ terminals, stock, ...store }) => ({
      productCode,
      availableQuantity: stock,
      store,
    }));
    return call.json({ productInventories });
  });

  routes.post("/v1/products/inventory/lookup/uuid", (call) => {
    const { productUuid } = call.var.body;
    const product = office.data.products.find(({ units }) => units?.includes(productUuid));
    if (!product) return refusal(call, 404, `Identificador ${productUuid} não encontrado.`);
    const { productCode } = product;
    const availableQuantity =
      isReserved(productUuid) || unitsOf(office.data.donations).includes(productUuid) ? 0 : 1;
    return call.json({ productInventories: [{ productCode, uuid: productUuid, availableQuantity }] });
  });

  routes.post("/v1/products/inventory/reserve", (call) => {
    const { orderNumber, products } = call.var.body;
    // The app asks again when it has not heard the answer.
    const known = office.data.reservations.find(
      (each) => each.orderNumber === orderNumber && isDeepStrictEqual(each.products, products),
    );
    if (known) return call.json({ inventoryGroupId: known.inventoryGroupId });
    if (products.some(({ uuid }: { uuid: string }) => isReserved(uuid)))
      return refusal(call, 409, "Produto já reservado para outra venda.");
    // All units of a sale are one group.
    const ofSale = office.data.reservations.find((each) => each.orderNumber === orderNumber);
    const inventoryGroupId = ofSale?.inventoryGroupId ?? `R${++office.data.reservationCount}`;
    office.data.reservations.push({ inventoryGroupId, orderNumber, products });
    return call.json({ inventoryGroupId });
  });

  routes.post("/v1/products/inventory/cancel", (call) => {
    const { inventoryGroupId, products } = call.var.body;
    const uuids = products.map(({ uuid }: { uuid?: string }) => uuid);
    const isGivenBack = (each: Reservation) =>
      each.inventoryGroupId === inventoryGroupId && each.products.every(({ uuid }) => uuids.includes(uuid));
    office.data.reservations = office.data.reservations.filter((each) => !isGivenBack(each));
    return call.json({});
  });
}
