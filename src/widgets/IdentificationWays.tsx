import {
  Barcode,
  CreditCard,
  IdCard,
  IdCardLanyard,
  Keyboard,
  type LucideIcon,
  Mail,
  UserRound,
} from "lucide-preact";
import type { App } from "../app";
import { type IdentificationIcon, identificationTypes, identifyBy } from "../customer/identificationTypes";
import "../themes/customer.css";

const icons: Record<IdentificationIcon, LucideIcon> = {
  document: IdCard,
  card: CreditCard,
  barcode: Barcode,
  keypad: Keyboard,
  person: UserRound,
  badge: IdCardLanyard,
  email: Mail,
};

/** The ways to tell who the customer is, two a row. */
export function IdentificationWays({ app }: { app: App }) {
  const here = app.screens.current?.state.name;
  const ways = identificationTypes(app).filter(({ screen }) => screen !== here);
  return (
    <ul class="ways">
      {ways.map((type) => {
        const Icon = icons[type.icon];
        return (
          <li key={type.id}>
            <button type="button" onClick={() => identifyBy(app, type)}>
              <Icon aria-hidden /> {type.description}
            </button>
          </li>
        );
      })}
    </ul>
  );
}
