import type { Digits } from "../foundation/BaseConfig";

/** A campaign that gave something to the sale, or waits for the payment that sets it off. It travels with the sale. */
export interface CartPromotion {
  codeCampaign?: string;
  /** Reais off the whole sale; where there are none, it may take them off lines. */
  couponDiscount?: number;
  /** Reais off the line of this number, whatever its quantity. */
  products?: { unitDiscount: number; sequencialItem: Digits; quantitySold?: number }[];
  giftsQuantity?: number;

  /** Only such a payment sets it off: of these methods, and of the whole sale unless a part of it is allowed. */
  campaignPayment?: boolean;
  payments?: { formCode?: string; subformCode?: Digits }[];
  allowedPartialPayment?: boolean;
  /** The payment that did. */
  paymentTrigger?: {
    paymentSequence: number | undefined;
    paymentMethod: string | undefined;
    subPaymentMethodCode: string | undefined;
  };

  type?: "ProductPromotion" | "CouponPromotion";
  // Of the promotion engine.
  promotionSourceCode?: string;
  description?: string | undefined;
  externalPromotionCode?: string | undefined;
  triggers?: unknown[];
  code?: Digits | undefined;
}
