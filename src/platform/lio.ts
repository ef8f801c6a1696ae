import type { EFTTransactionResult } from "./tef";

/**
 * The kit of the LIO terminals, which take cards without a separate reader. It identifies payments by their order;
 * amounts are whole cents. An operation that fails gives the reason in the text of its error.
 */
export interface Lio {
  init(application: { clientId: string; token: string }): Promise<void>;
  bind(options: object): Promise<void>;
  unbind(options: object): Promise<void>;
  /** Fails when it is not bound. */
  isBound(options: object): Promise<void>;
  placeOrder(order: { nsu: number; items: LioItem[] }): Promise<void>;
  checkout(payment: LioCheckout): Promise<EFTTransactionResult>;
  confirmOrder(order: { nsu: number }): Promise<void>;
  cancelOrder(order: { nsu: number }): Promise<void>;
}

export interface LioItem {
  sku: string;
  name: string;
  value: number;
  quantity: number;
}

export interface LioCheckout {
  nsu: number;
  amount: number;
  installments: number;
  paymentMethod: number;
}
