import type { CartCustomer } from "../customer/CartCustomer";

type Program = NonNullable<CartCustomer["loyaltyPrograms"]>[number];

/** The customer's category in a loyalty programme, with its icon if there is one. */
export function LoyaltyCategory({ program: { category, iconUrl } }: { program: Program }) {
  return (
    <>
      {category} {iconUrl && <img src={iconUrl} alt="" onError={hide} />}
    </>
  );
}

function hide({ currentTarget }: { currentTarget: HTMLImageElement }): void {
  currentTarget.hidden = true;
}
