import type { CartService } from "../CartService";

// Discounts that the system gives by itself follow the sale's lines: they are taken back before a change and
// sought again after it. No campaign, loyalty or employee discount exists yet; they join the sale here.

/** Takes back what campaigns and the promotion engine gave. */
export function undoCampaignDiscounts(this: CartService): void {}

/** Takes back what was given for who the customer is. */
export function removeCustomerRelatedDiscounts(this: CartService): void {}

/** Takes back what the loyalty programme gave. */
export function removeLoyaltyDiscounts(this: CartService): void {}

/** Gives what the loyalty programme gives for these lines. Never fails. */
export async function applyLoyaltyDiscount(this: CartService): Promise<void> {}

/** Loyalty, then campaigns, then the employee discount, each whatever became of the one before. Never fails. */
export async function refreshAutomaticDiscounts(this: CartService): Promise<void> {}
