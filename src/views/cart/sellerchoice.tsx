import type { SellerChoice } from "../../cart/screen/lineSeller";

export default function SellerList({ ctrl: { sellers, choose } }: { ctrl: SellerChoice }) {
  return (
    <ul class="rows">
      {sellers.map((seller) => (
        <li key={seller}>
          <button type="button" onClick={() => choose(seller)}>
            {seller.login} - {seller.name?.toUpperCase().slice(0, 27)}
          </button>
        </li>
      ))}
    </ul>
  );
}
