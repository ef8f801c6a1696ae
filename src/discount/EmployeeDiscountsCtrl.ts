import type { App } from "../app";
import type { Visit } from "../shell/Visit";
import type { DiscountRule } from "./DiscountService";

/** Shows the discounts of an employee. They are only for information, because the system gives them by itself. */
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
