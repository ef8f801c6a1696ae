import type { App } from "../app";

/** The first day of the period in which orders are searched. The store sets its length. */
export function firstDay({ configService, platform }: App): Date {
  const day = platform.clock.now();
  day.setDate(day.getDate() - Number(configService.config.business.search_orders_return_date_minus));
  return day;
}
