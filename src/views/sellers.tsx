import { IdCard } from "lucide-preact";
import type { SellerForm } from "../cart/service/sellers";
import { focus } from "../widgets/bind";

export default function Sellers({ ctrl: { seller, keyboard } }: { ctrl: SellerForm }) {
  if (seller.name)
    return (
      <p>
        <IdCard aria-hidden /> <b>{[seller.name, seller.registration].filter(Boolean).join(" - ")}</b>
      </p>
    );
  return (
    <input
      ref={focus}
      inputMode={keyboard}
      aria-label="Login"
      placeholder="Login"
      maxLength={50}
      autoComplete="off"
      autoCorrect="off"
      autoCapitalize="off"
      value={seller.login}
      onInput={({ currentTarget }) => {
        seller.login = currentTarget.value;
      }}
    />
  );
}
