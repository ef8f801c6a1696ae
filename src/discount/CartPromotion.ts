import type { Digits } from "../foundation/BaseConfig";

/** A campaign that has given the sale something, or that waits for a certain payment. It is sent with the sale. */
export interface CartPromotion {
  codeCampaign?: string;
  /** The discount on the whole sale, in reais. Without it, there may be discounts on lines. */
  couponDiscount?: number;
  /** The discount on the line with this number, in reais, whatever its quantity. */
  products?: { unitDiscount: number; sequencialItem: Digits; quantitySold?: number }[];
  giftsQuantity?: number;

  /** Whether the campaign depends on a payment: one by the methods below, and of the whole sale unless a part is allowed. */
  campaignPayment?: boolean;
  payments?: { formCode?: string; subformCode?: Digits }[];
  allowedPartialPayment?: boolean;
  /** The payment for which the campaign was applied. */
  paymentTrigger?: {
    paymentSequence: number | undefined;
    paymentMethod: string | undefined;
    subPaymentMethodCode: string | undefined;
  };

  type?: "ProductPromotion" | "CouponPromotion";
  // These fields come from the promotion engine.
  promotionSourceCode?: string;
  description?: string | undefined;
  externalPromotionCode?: string | undefined;
  triggers?: unknown[];
  code?: Digits | undefined;
}
