import type { App } from "../app";

/** From when on orders are sought, as the store wants it. */
export function firstDay({ configService, platform }: App): Date {
  const day = platform.clock.now();
  day.setDate(day.getDate() - Number(configService.config.business.search_orders_return_date_minus));
  return day;
}
