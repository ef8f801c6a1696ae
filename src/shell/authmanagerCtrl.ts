import type { App } from "../app";
import {
  INCLOMPLETE_PARTNER_PRODUCT_PERMISSION,
  OPERATOR_BALANCE,
  PRESCRIPTION_AVOIDANCE_PERMISSION,
} from "./permissions";
import type { Visit } from "./Visit";

interface Params {
  /** The next step after a permission: "balance", or the payment of the sale for any other value. */
  nextPage?: string;
  permission?: string;
}

/** On this screen a supervisor allows what the operator may not do alone. */
export class authmanagerCtrl {
  readonly user = { login: "", password: "" };

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    private readonly params: Params,
  ) {}

  get canConfirm(): boolean {
    return Boolean(this.user.login && this.user.password);
  }

  /** Goes on when the supervisor allows it. Otherwise returns to the cart. */
  async managerAuthentication(): Promise<void> {
    const { alertService, userService, utilService } = this.app;
    try {
      userService.checkSelfService(this.user.login);
    } catch (failure) {
      return alertService.restError(failure, "Erro ao consultar autorização!");
    }
    if (await this.isAuthorized()) await this.goOn();
    else await utilService.navigateWithoutHistory("calderine.cart");
  }

  /** Asks the back office. Tells the operator when it was refused. */
  private async isAuthorized(): Promise<boolean> {
    const { alertService, busy, userService } = this.app;
    const { login, password } = this.user;
    let refusal: unknown;
    try {
      const answer = userService.checkAuthorization(login, password, [this.permission]);
      const result = await this.visit.here(busy.during("Por favor, aguarde...", answer));
      if (result?.authorized === true) return true;
    } catch (failure) {
      refusal = failure;
    }
    await this.visit.here(alertService.restError(refusal, "Erro ao consultar autorização!"));
    return false;
  }

  private get permission(): string {
    const { permission = "" } = this.params;
    const known = [INCLOMPLETE_PARTNER_PRODUCT_PERMISSION, OPERATOR_BALANCE];
    return known.includes(permission) ? permission : PRESCRIPTION_AVOIDANCE_PERMISSION;
  }

  private async goOn(): Promise<void> {
    const { events, utilService } = this.app;
    if (this.params.nextPage === "balance") await utilService.navigateWithoutHistory("calderine.balance");
    // The cart hears this event and goes on with the payment.
    else events.emit("CallPayOrderMethod");
  }
}
