import type { App } from "../../app";

/** How customers can be sent their links, as the store wants it. */
export function messageMeans({ configService }: App): string[] {
  const { payment_link_send_methods } = configService.config.business;
  return payment_link_send_methods.filter((mean) => mean === "WHATSAPP" || mean === "SMS");
}
