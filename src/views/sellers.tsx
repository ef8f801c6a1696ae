import { IdCard } from "lucide-preact";
import type { SellerForm } from "../cart/service/sellers";
import { asTyped, bind, focus } from "../widgets/bind";

export default function Sellers({ ctrl: { seller, keyboard } }: { ctrl: SellerForm }) {
  if (seller.name)
    return (
      <p>
        <IdCard aria-hidden /> <b>{[seller.name, seller.registration].filter(Boolean).join(" - ")}</b>
      </p>
    );
  return (
    <input
      {...bind(seller, "login")}
      ref={focus}
      inputMode={keyboard}
      aria-label="Login"
      placeholder="Login"
      maxLength={50}
      {...asTyped}
    />
  );
}
