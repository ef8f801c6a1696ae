import type { SalePayment } from "./SalePayment";

export const status = {
  /** Recorded while its sale is open. */
  NONE: 0,
  MUST_UNDO: 1,
  MUST_CONFIRM: 2,
} as const;

/** A payment received that its provider must still hear of. */
export interface PaymentQueueEntry {
  /** The name of its kind. */
  type: string;
  /** The sale's number. */
  nsu: number;
  status: (typeof status)[keyof typeof status];
  /** When it was recorded, in milliseconds. */
  date: number;
  /** Reais; only for the log. */
  value: number;
  data: PaymentData;
  unique: boolean;
  priority: number;
  provider?: SalePayment["paymentProvider"];
}

/** What the provider is told, either way. */
export interface PaymentData {
  confirm: unknown;
  undo: unknown;
}

/** How payments of one kind are confirmed and undone. */
export interface PaymentKind {
  /** The types of sale payments that are of this kind. */
  recordTypes: readonly string[];
  /** A sale has one entry of the kind, which later payments only add their value to. */
  readonly unique: boolean;
  /** Undone in rising order, confirmed in falling order; those of 0 are undone at once. */
  priority: number;
  data(payment: SalePayment): PaymentData;
  confirm(data: unknown, provider: PaymentQueueEntry["provider"]): Promise<unknown>;
  /** Succeeds too when the failure tells that there is nothing left to undo. */
  undo(data: unknown, provider: PaymentQueueEntry["provider"]): Promise<unknown>;
}
