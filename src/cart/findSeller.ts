import type { App } from "../app";
import type { Visit } from "../shell/Visit";
import type { Seller } from "./SaleCart";

const UNKNOWN = "Não foi possível obter dados do vendedor.";

/** Finds the seller with this login. Returns undefined, after telling the operator, when that fails. */
export async function findSeller(
  { alertService, busy, userService }: App,
  visit: Visit,
  login: string,
): Promise<Seller | undefined> {
  try {
    const search = busy.during("Por favor, aguarde...", userService.searchSeller({ login }));
    const [seller] = (await visit.here(search)).sellers;
    if (!seller) throw new Error(UNKNOWN);
    return seller;
  } catch (failure) {
    await visit.here(alertService.restError(failure, UNKNOWN));
  }
}
