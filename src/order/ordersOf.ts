import type { App } from "../app";
import type { Order } from "./Order";

/** By what an order is found that was made of a sale: its own number, if it had one by then, else that of the sale. */
export type OrderedSale = Pick<
  Order,
  "destinationStoreNumber" | "nsu" | "orderNumber" | "storeNumber" | "terminalNumber"
> & { date: Date | string };

/** Those that are still valid. Fails while nobody can tell. */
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
