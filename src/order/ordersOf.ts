import type { App } from "../app";
import type { Order } from "./Order";

/** What is needed to find the order of a sale: its order number, or else the number of the sale and the day. */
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
    return (await orderService.list(query)).orders?.filter(isOfSale) ?? [];
  };
  const found = orderNumber ? [(await orderService.current(sale)) ?? []].flat() : await search();
  return found.filter(({ status }) => status !== "CANCELED" && status !== "CANCEL_REQUESTED");
}
