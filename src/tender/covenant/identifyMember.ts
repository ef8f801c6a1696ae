import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";
import type { Covenant } from "./CovenantService";

/**
 * Finds the member whose login is in the covenant, and asks the operator whether he buys in this sale. False when
 * nobody was found; the operator has been told.
 */
export async function identifyMember(
  app: App,
  visit: Visit,
  covenant: Covenant,
  password?: string,
): Promise<boolean> {
  const { alertService, busy, covenantService, utilService } = app;
  const { userLogin } = covenant.covenantAuth ?? {};
  try {
    const asked = covenantService.covenantAuthUser(covenant, userLogin, password);
    const member = await visit.here(busy.during("Por favor, aguarde...", asked));
    if (!member) throw new Error();
    const { availableCredit, cardNumber, creditLimit, userName } = member;
    covenant.covenantAuth = { userLogin, availableCredit, cardNumber, creditLimit, userName };
  } catch (failure) {
    await visit.here(alertService.restError(failure, "Não foi possível autorizar cliente no convênio"));
    return false;
  }
  const question = alertService.confirm(factsOf(covenant), 0, "Convênio", "Selecionar", "Cancelar");
  if (!(await visit.here(question))) {
    await utilService.navigateWithoutHistory("calderine.covenant");
    return true;
  }
  covenantService.currentCovenant = covenant;
  await utilService.navigateToMainScreen();
  return true;
}

function factsOf({ code, covenantAuth, description }: Covenant): string {
  const lines = { Código: code, Nome: description, "\nConveniado": covenantAuth?.userName };
  return Object.entries(lines)
    .filter(([, value]) => value)
    .map(([name, value]) => `${name}: ${value}`)
    .join("\n");
}
