import type { App } from "../app";
import type { CurrentUser } from "../shell/UserService";
import type { Person } from "./Transaction";

/** The fields that all requests for returns, exchanges and donations begin with. Uses up a sale number. */
export function requestHead({ cartService, configService, fields, platform, userService }: App) {
  const { companyNumber, storeNumber, terminalNumber: terminal } = configService.config;
  return {
    appInfo: fields.appInfo,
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

/** The operator, or the person whose login has allowed the operation. */
export function authorizerOf(authorizer: CurrentUser | string): Person {
  if (typeof authorizer === "string") return { code: authorizer, name: null };
  return { code: authorizer.id || authorizer.username, name: authorizer.name };
}
