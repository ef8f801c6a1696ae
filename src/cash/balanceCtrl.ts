import type { App } from "../app";
import { formatDay } from "../foundation/days";
import { MathUtils } from "../foundation/MathUtils";
import type { OperatorBalance } from "../shell/UserService";
import type { Visit } from "../shell/Visit";

/** Shows how much cash each operator of the store holds. */
export class balanceCtrl {
  /** One entry for each operator, with the sum of all terminals. */
  balances: OperatorBalance[] = [];

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
  ) {
    void this.load();
  }

  private async load(): Promise<void> {
    const { alertService, busy, userService, utilService } = this.app;
    try {
      const search = busy.during("Por favor, aguarde...", userService.getBalanceStore());
      this.balances = byOperator((await this.visit.here(search)).balances);
    } catch (failure) {
      const told = alertService.restError(failure, "Não foi possível obter saldo dos operadores.");
      await this.visit.here(told);
      await utilService.navigateWithoutHistory("calderine.financial");
    }
  }
}

function byOperator(balances: OperatorBalance[]): OperatorBalance[] {
  // An object lists whole numbers first, in rising order. The operators are shown in this order.
  const found: Record<string, OperatorBalance> = Object.create(null);
  for (const each of balances) {
    const known = found[each.operatorCode];
    if (known) known.balance = MathUtils.add(known.balance, each.balance);
    else found[each.operatorCode] = { ...each, lastUpdate: dayOf(each.lastUpdate) };
  }
  return Object.values(found);
}

/** Writes a day as 5/3/2024. An operator without a movement gets "--". */
function dayOf(time: string | null): string {
  return formatDay(time ?? undefined).replace(/\b0/g, "") || "--";
}
