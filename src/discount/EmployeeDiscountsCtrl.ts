import type { App } from "../app";
import type { Visit } from "../shell/Visit";
import type { DiscountRule } from "./DiscountService";

/** What an employee may get, to be looked at: his discount is given by itself. */
export class EmployeeDiscountsCtrl {
  readonly discounts: DiscountRule[];

  constructor(
    private readonly app: App,
    _visit: Visit,
    { discounts = [] }: { discounts?: DiscountRule[] },
  ) {
    this.discounts = discounts;
  }

  async goOn(): Promise<void> {
    await this.app.utilService.navigateWithoutHistory("calderine.cart");
  }
}
