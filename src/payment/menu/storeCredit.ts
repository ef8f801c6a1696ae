import type { CartCustomer } from "../../customer/CartCustomer";
import { MathUtils } from "../../foundation/MathUtils";
import type { ScreenName } from "../../shell/states";
import type { PaymentMethodsCtrl } from "../PaymentMethodsCtrl";
import { begin } from "./handlers";
import type { MethodHandler } from "./methods";

export const initInstallmentPlanPayment: MethodHandler = async (menu, { id }, value) => {
  const { alertService, utilService } = menu.app;
  const { customer } = menu;
  if (!customer) return void alertService.warn("Cliente deve ser identificado para esta forma de pagamento");
  const credit = customer.avaliableCredit ?? (await askForCredit(menu, customer));
  if (credit === undefined) return;
  if (MathUtils.round(value) > MathUtils.round(credit))
    return void alertService.warn(
      "Cliente sem limite suficiente para esta operação, deve ser gerado limite no PDV",
    );
  const paymentState: ScreenName = "calderine.installment-plan-payment";
  await begin(menu, id, value, () => utilService.navigateForward("calderine.paymentplans", { paymentState }));
};

/** Asks how much credit the customer has. After a failure, tells the operator and returns undefined. */
async function askForCredit(
  { app, visit }: PaymentMethodsCtrl,
  { document, documentType }: CartCustomer,
): Promise<number | undefined> {
  const { alertService, busy, installmentPlanService } = app;
  const request = { identificationType: documentType, identification: document };
  const ask = installmentPlanService.searchAvailableCredit(request);
  try {
    return (await visit.here(busy.during("Consultando limite...", ask))).availableCredit ?? 0;
  } catch (failure) {
    alertService.restError(failure, "Falha ao consultar limite");
  }
}
