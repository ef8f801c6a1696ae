import type { Order } from "../../src/order/Order";
import { isSoldInStore } from "../../src/order/validateOrder";
import type { BackOffice } from "../backOffice/BackOffice";
import { findOrder } from "../backOffice/orders";
import type { SoldSale } from "../backOffice/sales";
import type { World } from "../world";

type Line = Pick<Order["fiscalItems"][number], "productCode" | "quantitySold">;

/** Finds sales whose customers don't get what they have paid for, or get it without a fiscal document. Says so in words. */
export function wrongGoods({ app, backOffice }: World): string[] {
  const { ignore_mid_settings } = app.configService.config.business;
  const issuesNotes = app.fields.createDANFE && ignore_mid_settings !== true;
  return backOffice.data.sales
    .filter(({ state }) => state === "confirmed")
    .flatMap((sold) => {
      const faults = [...missing(backOffice, sold), ...unaddressed(backOffice, sold)];
      if (issuesNotes && !sold.note && sold.sale.fiscalItems.some(isSoldInStore))
        faults.push("no fiscal document for what is taken along");
      return faults.map((fault) => `sale ${sold.nsu}: ${fault}`);
    });
}

/** The sale has all products of its orders. A merged order repeats those of its parts. */
function missing(office: BackOffice, { orders, sale }: SoldSale): string[] {
  const ordered = ordersOf(office, orders);
  const merged = ordered.filter(({ orderNumber }) => office.data.mergedOrders[`${orderNumber}`]);
  const parts = ordered.filter((order) => !merged.includes(order));
  const wholes = [parts.flatMap((each) => each.fiscalItems), ...merged.map((each) => each.fiscalItems)];
  return wholes.flatMap((lines) =>
    [...new Set(lines.map(({ productCode }) => productCode))]
      .filter((code) => unitsOf(sale.fiscalItems, code) < unitsOf(lines, code))
      .map((code) => `${unitsOf(sale.fiscalItems, code)} of ${code} instead of ${unitsOf(lines, code)}`),
  );
}

/** What is sent has the address that its customer gave. */
function unaddressed(office: BackOffice, { orders, sale }: SoldSale): string[] {
  const { customer, deliveryAddress, fiscalItems, showroomingInfo } = sale;
  if (!fiscalItems.some(({ deliveryOption }) => deliveryOption === "WAREHOUSE_DELIVERY")) return [];
  const isKnown =
    showroomingInfo?.freightSelected ||
    ordersOf(office, orders).some((order) => order.customer?.address?.addressName);
  const address = deliveryAddress?.addressName ?? customer?.address?.addressName;
  return isKnown && !address
    ? [`nobody knows where to send ${fiscalItems.map((each) => each.productCode)}`]
    : [];
}

function ordersOf(office: BackOffice, numbers: string[]): Order[] {
  return [...new Set(numbers)].flatMap((number) => findOrder(office, number) ?? []);
}

function unitsOf(lines: Line[], code: unknown): number {
  const same = lines.filter(({ productCode }) => productCode === code);
  return same.reduce((sum, { quantitySold = 0 }) => sum + Number(quantitySold), 0);
}
