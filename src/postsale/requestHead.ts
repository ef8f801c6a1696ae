import type { App } from "../app";
import { APP_NAME } from "../foundation/AppFields";
import type { CurrentUser } from "../shell/UserService";
import type { Person } from "./Transaction";

/** How every request about goods that change hands begins. Takes the next number. */
export function requestHead({ cartService, configService, fields, platform, userService }: App) {
  const { companyNumber, storeNumber, terminalNumber: terminal } = configService.config;
  return {
    appInfo: { name: APP_NAME, version: fields.appVersion },
    transactionKey: {
      storeInfo: { companyNumber, storeNumber },
      date: platform.clock.now(),
      nsu: configService.nsuControll.incrementNSU(),
      terminal,
    },
    operator: { code: userService.operatorCode(), name: userService.operatorName() },
    customer: cartService.cart.customer,
  };
}

/** The operator himself, or the login of who has allowed it. */
export function authorizerOf(authorizer: CurrentUser | string): Person {
  if (typeof authorizer === "string") return { code: authorizer, name: null };
  return { code: authorizer.id || authorizer.username, name: authorizer.name };
}
