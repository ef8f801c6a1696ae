import type { CartCustomer } from "../customer/CartCustomer";

type Program = NonNullable<CartCustomer["loyaltyPrograms"]>[number];

/** Where the customer stands in a loyalty programme, with its icon when there is one. */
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
