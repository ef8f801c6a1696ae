import type { EFTTransactionResult } from "./tef";

/**
 * The kit of a terminal that takes cards by itself. It knows payments by the order that they belong to; amounts are
 * whole cents. What fails says why in its text.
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
