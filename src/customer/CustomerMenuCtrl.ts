import type { App } from "../app";

/** The menu of ways to identify the customer. */
export class CustomerMenuCtrl {
  constructor(readonly app: App) {}
}
