import type { App } from "../../app";

/** The store's ways to send links to customers. */
export function messageMeans({ configService }: App): string[] {
  const { payment_link_send_methods } = configService.config.business;
  return payment_link_send_methods.filter((mean) => mean === "WHATSAPP" || mean === "SMS");
}
