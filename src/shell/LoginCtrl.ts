import type { App } from "../app";
import type { Visit } from "./Visit";

/** The first screen of every run. */
export class LoginCtrl {
  username = "";
  password = "";

  constructor(
    readonly app: App,
    readonly visit: Visit,
  ) {}
}
