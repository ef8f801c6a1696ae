import type { ScreenName } from "../../shell/states";
import { type Text, text } from "../../shell/text";
import type { CartCtrl } from "../CartCtrl";

interface Question {
  text: Text;
  /** The screen on which the operator can correct it. */
  screen: ScreenName;
  /** The text for the log. */
  reason: string;
}

const NO_PRESCRIPTION: Question = {
  text: text`Você adicionou produtos controlados e não adicionou nenhuma receita!<br>Deseja adicionar agora?`,
  screen: "calderine.prescriptions",
  reason: "Nenhuma receita",
};
const FEWER_PRODUCTS: Question = {
  text: "Existem menos produtos controlados do que as receitas.\tDeseja adicionar agora?",
  screen: "calderine.productsearch",
  reason: "Existem mais receitas que produtos",
};
const PRODUCT_NOT_PRESCRIBED: Question = {
  text: "Existe produto(s) sem receita(s).\tDeseja adicionar agora?",
  screen: "calderine.prescriptions",
  reason: "Existe produtos sem receita",
};
const MORE_PRODUCTS: Question = {
  text: "Existem mais produtos controlados do que as receitas permitem.\tDeseja adicionar uma nova receita?",
  screen: "calderine.prescriptions",
  reason: "Existe produtos faltando na receita",
};

/**
 * Whether the cart holds exactly the controlled medicines that the prescriptions allow. If not, asks the operator to
 * correct it. A supervisor may let the sale go on as it is.
 */
export function validProductionControlled(this: CartCtrl): boolean {
  const { cartService } = this.app;
  const question = questionFor(this);
  if (cartService.existPrescriptionControlled()) {
    // The sale tells the back office how many units of each line are prescribed: this calculates it.
    cartService.getCompareListProductPrescription();
    cartService.getCompareListPrescriptionProduct();
  }
  if (question) void ask(this, question);
  return !question;
}

function questionFor({ app, cart }: CartCtrl): Question | undefined {
  const controlled = cart.fiscalItems.filter(({ productType }) => productType === "PRESCRIPTION_CONTROLLED");
  const onPrescriptions = (cart.prescriptions ?? []).flatMap(({ items }) => items);
  if (!controlled.length && !onPrescriptions.length) return undefined;
  app.logService.info("Items Cart", cart.fiscalItems);
  app.logService.info("qtdPrescriptions", cart.prescriptions);
  app.logService.info("qtdProductsControl", app.cartService.countProductsControlled());

  const sold = unitsByCode(cart.fiscalItems, ({ quantitySold }) => quantitySold);
  const prescribed = unitsByCode(onPrescriptions, ({ quantity }) => quantity);
  if (!onPrescriptions.length) return NO_PRESCRIPTION;
  if (onPrescriptions.some(({ automationCode: code }) => prescribed(code) > sold(code)))
    return FEWER_PRODUCTS;
  if (controlled.some(({ automationCode: code }) => !prescribed(code))) return PRODUCT_NOT_PRESCRIBED;
  if (controlled.some(({ automationCode: code }) => prescribed(code) < sold(code))) return MORE_PRODUCTS;
  return undefined;
}

/** Adds the units up by EAN: a medicine may be in several lines and in several prescriptions. */
function unitsByCode<T extends { automationCode?: string }>(entries: T[], unitsOf: (entry: T) => number) {
  const units = new Map<string | undefined, number>();
  const of = (code: string | undefined) => units.get(code) ?? 0;
  for (const entry of entries) units.set(entry.automationCode, of(entry.automationCode) + unitsOf(entry));
  return of;
}

async function ask(ctrl: CartCtrl, { text, screen, reason }: Question): Promise<void> {
  const { app, visit } = ctrl;
  const { alertService, cartService, logService, utilService } = app;
  logService.info(reason);
  if (await visit.here(alertService.confirm(text))) return utilService.navigateWithoutHistory(screen);
  const supervisor = "Para efetuar o pagamento é necessário autorização do gerente.";
  if (!(await visit.here(alertService.confirm(supervisor)))) return;
  // After his permission the sale goes straight to its payment, so the last checks are made now.
  const isPaidNext = /_PAYMENT$/.test(cartService.getCurrentCartAction() ?? "");
  if (isPaidNext && !(ctrl.validateFiscalObligations() && (await ctrl.orderChecking()))) return;
  await utilService.navigateWithoutHistory("calderine.authmanager");
}
