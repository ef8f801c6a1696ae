import type { Resource } from "../calls";
import { addresses } from "./addresses";
import { audit } from "./audit";
import { configuration } from "./configuration";
import { customers } from "./customers";
import { devices } from "./devices";
import { discounts } from "./discounts";
import { favorites } from "./favorites";
import { financial } from "./financial";
import { messages } from "./messages";
import { products } from "./products";
import { services } from "./services";
import { session } from "./session";
import { showcase } from "./showcase";
import { stock } from "./stock";
import { users } from "./users";

/** Everything that the back office offers. */
export const resources: Resource[] = [
  addresses,
  audit,
  configuration,
  customers,
  devices,
  discounts,
  favorites,
  financial,
  messages,
  products,
  services,
  session,
  showcase,
  stock,
  users,
];
