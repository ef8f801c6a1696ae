import type { App } from "../app";

/** The ways to tell who the customer is. */
export class CustomerMenuCtrl {
  constructor(readonly app: App) {}
}
