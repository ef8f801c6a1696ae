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
import { EntryList } from "./EntryList";

const icons: Record<IdentificationIcon, LucideIcon> = {
  document: IdCard,
  card: CreditCard,
  barcode: Barcode,
  keypad: Keyboard,
  person: UserRound,
  badge: IdCardLanyard,
  email: Mail,
};

/** The menu of ways to identify the customer. */
export function IdentificationWays({ app }: { app: App }) {
  const here = app.screens.current?.state.name;
  const ways = identificationTypes(app).filter(({ screen }) => screen !== here);
  const entries = ways.map((type) => ({
    label: type.description,
    icon: icons[type.icon],
    onClick: () => identifyBy(app, type),
  }));
  return <EntryList entries={entries} asTiles />;
}
