import type { SellerChoice } from "../../cart/screen/lineSeller";
import { sellerText } from "../../widgets/cart/sellerText";

export default function SellerList({ ctrl: { sellers, choose } }: { ctrl: SellerChoice }) {
  return (
    <ul class="rows">
      {sellers.map((seller) => (
        <li key={seller}>
          <button type="button" onClick={() => choose(seller)}>
            {sellerText(seller)}
          </button>
        </li>
      ))}
    </ul>
  );
}
