import type { Resource } from "../calls";
import { audit } from "./audit";
import { configuration } from "./configuration";
import { devices } from "./devices";
import { financial } from "./financial";
import { messages } from "./messages";
import { products } from "./products";
import { session } from "./session";
import { users } from "./users";

/** Everything that the back office offers. */
export const resources: Resource[] = [
  audit,
  configuration,
  devices,
  financial,
  messages,
  products,
  session,
  users,
];
