import { type Text, text } from "../../shell/text";
import type { CartCtrl } from "../CartCtrl";
import type { CartItem } from "../CartItem";

interface Question {
  text: Text;
  /** Where the operator puts it right. */
  screen: string;
}

const NO_PRESCRIPTION: Question = {
  text: text`Você adicionou produtos controlados e não adicionou nenhuma receita!<br>Deseja adicionar agora?`,
  screen: "calderine.prescriptions",
};
const FEWER_PRODUCTS: Question = {
  text: "Existem menos produtos controlados do que as receitas.\tDeseja adicionar agora?",
  screen: "calderine.productsearch",
};
const PRODUCT_NOT_PRESCRIBED: Question = {
  text: "Existe produto(s) sem receita(s).\tDeseja adicionar agora?",
  screen: "calderine.prescriptions",
};
const MORE_PRODUCTS: Question = {
  text: "Existem mais produtos controlados do que as receitas permitem.\tDeseja adicionar uma nova receita?",
  screen: "calderine.prescriptions",
};

/**
 * Whether the controlled medicines in the cart are exactly those that the prescriptions allow. If not, the operator
 * is asked to put it right; a supervisor may let the sale go on as it is.
 */
export function validProductionControlled(this: CartCtrl): boolean {
  const question = questionFor(this);
  if (question) void ask(this, question);
  return !question;
}

function questionFor({ app, cart }: CartCtrl): Question | undefined {
  const { cartService, logService } = app;
  const units = cartService.countProductsControlled();
  const prescribedUnits = cartService.countProductsInPrescriptionControlled();
  if (!units && !prescribedUnits) return undefined;
  logService.info("Items Cart", cart.fiscalItems);
  logService.info("qtdPrescriptions", cart.prescriptions);
  logService.info("qtdProductsControl", units);
  if (!prescribedUnits) return NO_PRESCRIPTION;

  const prescribed = (cartService.getCompareListPrescriptionProduct() ?? []).flatMap(({ items }) => items);
  const products = controlledProducts(cartService.getCompareListProductPrescription());
  const because = (reason: string, question: Question) => {
    logService.info(reason);
    return question;
  };
  if (prescribed.some(({ compareProduct = 0 }) => compareProduct < 0))
    return because("Existem mais receitas que produtos", FEWER_PRODUCTS);
  if (products.some((product) => product.prescribed > product.sold))
    return because("Existe produtos sobrando na receita", FEWER_PRODUCTS);
  if (products.some((product) => product.prescribed === 0))
    return because("Existe produtos sem receita", PRODUCT_NOT_PRESCRIBED);
  if (products.some((product) => product.prescribed < product.sold))
    return because("Existe produtos faltando na receita", MORE_PRODUCTS);
  return undefined;
}

/** Each medicine's units, sold and prescribed. A medicine may lie in the cart in several lines. */
function controlledProducts(lines: CartItem[]): { sold: number; prescribed: number }[] {
  const products = new Map<string | undefined, { sold: number; prescribed: number }>();
  for (const { productType, automationCode, quantitySold, comparePrescription = 0 } of lines) {
    if (productType !== "PRESCRIPTION_CONTROLLED") continue;
    const sold = (products.get(automationCode)?.sold ?? 0) + quantitySold;
    products.set(automationCode, { sold, prescribed: comparePrescription + quantitySold });
  }
  return [...products.values()];
}

async function ask({ app, visit }: CartCtrl, question: Question): Promise<void> {
  const { alertService, utilService } = app;
  if (await visit.here(alertService.confirm(question.text)))
    return utilService.navigateWithoutHistory(question.screen);
  const supervisor = "Para efetuar o pagamento é necessário autorização do gerente.";
  if (await alertService.confirm(supervisor))
    await utilService.navigateWithoutHistory("calderine.authmanager");
}
