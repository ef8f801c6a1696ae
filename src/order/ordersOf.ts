import type { App } from "../app";
import type { Order } from "./Order";

/** The data by which the order of a sale is found: its order number, or the number and day of the sale. */
export type OrderedSale = Pick<
  Order,
  "destinationStoreNumber" | "nsu" | "orderNumber" | "storeNumber" | "terminalNumber"
> & { date: Date | string };

/** Finds the orders that were made of this sale and not cancelled. Fails when the back office does not answer. */
export async function ordersOf({ orderService }: App, sale: OrderedSale): Promise<Order[]> {
  const { date, destinationStoreNumber, nsu, orderNumber, storeNumber, terminalNumber } = sale;
  const isOfSale = (order: Order) =>
    Number(order.nsu) === Number(nsu) && Number(order.terminalNumber) === Number(terminalNumber);
  const search = async () => {
    const query = {
      storeNumber,
      destinationStoreNumber: destinationStoreNumber ?? storeNumber,
      filterFromDate: date,
    };
    return (await orderService.list(query, true)).orders?.filter(isOfSale) ?? [];
  };
  const found = orderNumber ? [(await orderService.current(sale)) ?? []].flat() : await search();
  return found.filter(({ status }) => status !== "CANCELED" && status !== "CANCEL_REQUESTED");
}
