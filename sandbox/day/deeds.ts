import { isSoldInStore } from "../../src/order/validateOrder";
import { allMethods } from "../../src/payment/menu/methods";
import { finishedSales, type SoldSale } from "../backOffice/sales";
import { disturb } from "../steer";
import { find, type Operator } from "./Operator";
import type { Control, Sight } from "./sight";

/** A task of an operator, from one customer to the next. */
export type Deed = (operator: Operator) => Promise<void>;

/** The codes of the products that customers buy. Those that stand here twice are bought more often. */
const products = "1001 1002 1003 1004 1005 1006 1007 1101 4001 4001 4002 4002 4003 4004 6004".split(" ");

async function fillCart(operator: Operator): Promise<void> {
  const { dice, world } = operator;
  if (world.sled.reader && dice.random(2)) {
    for (const tag of world.sled.tags) tag.near = dice.random(15) === 0;
    operator.readTags();
    return operator.go("Carrinho");
  }
  for (let count = dice.random(3); count >= 0; count--) await add(operator, dice.pick(products));
  await operator.go("Carrinho");
}

/** Finds a product by "Consultar Produtos", which every shop has, and taps this button on its screen. */
async function add(operator: Operator, code: string, button = "Adicionar ao carrinho"): Promise<void> {
  await operator.go("Menu", "Consultar Produtos", ["Código", code], "Pesquisar", button);
}

/** Identifies a customer by any of the ways that the shop offers. */
async function identify(operator: Operator): Promise<void> {
  await operator.go("Menu", "Identificar Cliente");
  await operator.reach((sight) => find(sight, "Cliente identificado"), "the customer", 20);
}

/** Takes the payment of the sale in one or more parts, the first one by this method. */
async function pay(operator: Operator, method: string, button = "Pagar"): Promise<void> {
  const { dice, world } = operator;
  // Shops with a promotion engine call it otherwise.
  const next = (sight: Sight) => find(sight, button) ?? find(sight, "FINALIZAR");
  operator.use(await operator.reach(next, button, 25));
  operator.strike();
  let isFirst = true;
  // After the customer is identified for a payment, the app shows the products. The way back leads through the cart.
  const isAmongProducts = () => /product-?search$/.test(world.app.screens.current?.state.name ?? "");
  for (let parts = 0; parts < 8; parts++) {
    const menu = await operator.reach(
      (sight) =>
        find(sight, "A pagar") || find(sight, "Nova venda") || (isAmongProducts() && find(sight, "Carrinho"))
          ? sight
          : undefined,
      "the end of the payment",
      40,
    );
    if (isAmongProducts()) {
      await operator.go("Carrinho");
      operator.use(await operator.reach(next, button, 25));
      continue;
    }
    const amount = find(menu, "A pagar");
    if (!amount) return operator.checkAmounts(menu);
    if (dice.random(3) === 0) operator.use(amount, `${dice.random(12000) + 500}`);
    const chosen = isFirst && find(menu, method);
    isFirst = false;
    if (chosen) operator.use(chosen);
    else operator.answer(menu);
  }
}

async function sell(operator: Operator): Promise<void> {
  const { dice } = operator;
  if (dice.random(2)) await identify(operator);
  await fillCart(operator);
  await pay(operator, dice.pick(allMethods).description);
}

async function sellWithCoupon(operator: Operator): Promise<void> {
  await identify(operator);
  await fillCart(operator);
  await operator.go("Adicionar Cupom", ["Cupom", operator.dice.pick(["1010", "3030"])], "Pesquisar");
  await pay(operator, "Crédito");
}

const isOfToday = ({ world }: Operator, { date }: SoldSale) =>
  date.toDateString() === world.clock.now().toDateString();
const hasUnits = ({ sale, storeNumber }: SoldSale) =>
  storeNumber === "0012" && sale.fiscalItems.some(({ itemUuid }) => itemUuid);
const isReversible = ({ sale }: SoldSale) =>
  sale.salePayments.every(({ paymentCodeMethod = "" }) => /CREDIT|DEBIT|QR|LINK/.test(paymentCodeMethod));

/** Returns the goods of a sale, which is found by its receipt. Mostly it is a sale that fits this operation. */
const takeBack =
  (operation: string, fits: (operator: Operator, sale: SoldSale) => boolean) =>
  async (operator: Operator) => {
    const { dice, world } = operator;
    const sales = finishedSales(world.backOffice);
    const fitting = sales.filter((sale) => !sale.returned && fits(operator, sale));
    // A customer who was refused often comes again.
    const refused = fitting.find((sale) => sale === operator.receipt);
    operator.receipt = (dice.random(2) && refused) || (dice.pick(fitting) ?? dice.pick(sales));
    await identify(operator);
    await operator.go("Menu", "Operações", operation);
    await finish(operator);
  };

/** Sells headphones to a customer who returns them at once. Often the return fails once the money is back. */
async function regret(operator: Operator): Promise<void> {
  const { dice, strike, world } = operator;
  // Nothing goes wrong until the money goes back.
  operator.strike = () => {};
  operator.patience = Number.POSITIVE_INFINITY;
  await add(operator, "4002");
  await operator.go("Carrinho");
  await pay(operator, dice.pick(["QR Quor", "QR Quor", "Débito"]));
  await operator.goHome();
  operator.strike = strike;
  if (dice.random(2)) {
    operator.tell("(the next return is refused once)");
    await disturb(world, { path: "/v1/returns/return", status: 500 });
  }
  const bought = world.backOffice.data.sales.at(-1);
  await takeBack("Devolução", (_, sale) => sale === bought)(operator);
}

/** Goes on with the operation until its receipt is there. */
async function finish(operator: Operator): Promise<void> {
  operator.strike();
  operator.use(await operator.reach((sight) => find(sight, "Nova venda"), "the receipt", 40));
}

/** Loads and pays an order. In shops that gather orders there may be several, and products in the cart before. */
async function loadOrders(operator: Operator): Promise<void> {
  const { dice, world } = operator;
  const { orders, settings } = world.backOffice.data;
  const isGathering = settings["calderine.business.multiple-orders-enabled"] === true;
  const waiting = orders.filter(({ status }) => status === "CHECKOUT");
  if (isGathering && dice.random(3) === 0) await fillCart(operator);
  await operator.go("Menu", "Consultar Pedidos", "Detalhes do Pedido");
  for (let count = isGathering ? dice.random(3) : 0; count >= 0; count--) {
    const { orderNumber } = dice.pick(dice.random(4) ? waiting : orders);
    await operator.go(["Número do Pedido", `${orderNumber}`], "Pesquisar", "Resgatar pedido", "OK");
  }
  if (isGathering) await operator.go("Selecionados", "Resgatar pedidos", "OK");
  await serveOrders(operator);
}

/** Finds an order in the list, and cancels or loads it. */
async function serveFromList(operator: Operator): Promise<void> {
  const { dice } = operator;
  if (dice.random(3) === 0) await fillCart(operator);
  await operator.go("Menu", "Consultar Pedidos", "Busca de Pedidos");
  const mayUse = ({ name }: Control) => /^(Resgatar|Separar|Cancelar)$/.test(name);
  let button: Control | undefined;
  for (let tries = 0; tries < 3 && !button; tries++) {
    const status = dice.pick(["CHECKOUT", "CHECKOUT", "READY_TO_PACK", "ON_HOLD", "PAYMENT"]);
    await operator.go(["Filtrar pedidos", status]);
    button = dice.pick((await operator.see()).controls.filter(mayUse));
  }
  if (!button) return;
  operator.use(button);
  await operator.go("OK");
  if (button.name === "Cancelar") return operator.go("OK");
  await serveOrders(operator);
}

/** Reads the goods of the loaded orders where the shop wants it, and takes their payment or hands them over. */
async function serveOrders(operator: Operator): Promise<void> {
  const { dice, world } = operator;
  const isLoaded = () => world.app.screens.current?.state.name === "calderine.cart" || undefined;
  await operator.reach(isLoaded, "the cart with the order");
  // With an order in the cart, the operator mostly goes on to the end.
  if (dice.random(3)) operator.patience = Number.POSITIVE_INFINITY;

  const { orders = [] } = world.app.cartService.cart.orderChecking ?? {};
  const lines = orders.flatMap(({ fiscalItems }) => fiscalItems).filter(isSoldInStore);
  for (const line of lines)
    for (let units = Math.min(line.quantitySold ?? 1, 5); units > 0; units--)
      await scan(operator, `${line.productCode}`);
  if (lines.length) await operator.go("Carrinho");
  const next = await operator.reach(mainButton, "the way on from the cart");
  if (next.name !== "Finalizar separação")
    return pay(operator, dice.pick(["Crédito", "Link de Pagamento"]), next.name);
  operator.strike();
  operator.use(next);
  await operator.reach(() => !world.app.cartService.cart.orderRetrieved || undefined, "the end of the order");
}

/** Adds a product to an order's cart, which has no menu. He may be in the cart, or in the search for the next product. */
async function scan(operator: Operator, code: string): Promise<void> {
  const search = ({ controls }: Sight) => controls.find(({ name }) => name === "Código");
  operator.use(await operator.reach(search, "the search", 20, toSearch), code);
  await operator.go("Pesquisar", "Adicionar ao carrinho");
}

/** The buttons that lead to the search for products. */
const toSearch =
  /^(OK|Voltar|Adicionar produtos|Informar Manualmente|Bipar|CPF|Pesquisar|Selecionar|Confirmar)/;

/** The button that leads on from the cart. */
function mainButton({ controls }: Sight): Control | undefined {
  return controls.find(({ name }) => /^(Pagar|FINALIZAR|Finalizar separação)$/.test(name));
}

async function makeOrder(operator: Operator): Promise<void> {
  await identify(operator);
  await fillCart(operator);
  await operator.go("Gerar Pedido");
}

async function loadGiftCard(operator: Operator): Promise<void> {
  await operator.go("Menu", "Cartão de Presente", "Cartão de presente");
  await pay(operator, "Dinheiro", "Efetuar pagamento");
}

/** Takes the payment of a store card's bills. */
async function payBills(operator: Operator): Promise<void> {
  await operator.go("Menu", "Operações", "Pagamentos", "Buscar por CPF");
  await finish(operator);
}

async function sellRecharge(operator: Operator): Promise<void> {
  await operator.go("Menu", "Recarga Digital");
  await pay(operator, "Crédito", "Efetuar pagamento");
}

/** Sells to the member of a covenant, which may pay for him. */
async function sellToMember(operator: Operator): Promise<void> {
  const { app } = operator.world;
  await operator.go("Menu", "Convênio", "Associação dos Comerciários");
  await operator.reach(() => app.covenantService.currentCovenant?.covenantAuth, "the member's sign-in");
  await fillCart(operator);
  await pay(operator, "Convênio");
}

/** Sells a product with a warranty or an insurance. */
async function sellWithServices(operator: Operator): Promise<void> {
  await identify(operator);
  await add(operator, operator.dice.pick(["4001", "4004"]));
  await operator.go("Selecione", "Confirmar");
  await pay(operator, "Crédito");
}

/** Sells a product that is sent to the customer's address. */
async function sellFromElsewhere(operator: Operator): Promise<void> {
  const { dice } = operator;
  await identify(operator);
  await add(operator, dice.pick(["1003", "1004", "1006"]), "Showrooming");
  await operator.go(["Informe o CEP", "01310100"], "Confirmar", "Adicionar ao carrinho", "Carrinho");
  await operator.go("Selecionar opções de entrega", dice.pick(["expressa", "expressa", "econômica"]));
  await operator.go("Confirmar Dados do Cliente");
  await pay(operator, "Crédito", "Pagamento");
}

/** Sells something, and validates the customer's parking ticket. */
async function letCarOut(operator: Operator): Promise<void> {
  await sell(operator);
  await operator.go("Validar ticket", "OK");
  await operator.reach((sight) => find(sight, "Nova venda"), "the receipt");
}

async function giveAway(operator: Operator): Promise<void> {
  await identify(operator);
  await operator.go("Menu", "Operações", "Doação");
  await finish(operator);
}

/** Fills the cart and signs out. The next operator begins anew. */
async function changeOperator(operator: Operator): Promise<void> {
  await fillCart(operator);
  await operator.go("Menu", "Sair", "OK");
  await operator.goHome();
  await sell(operator);
}

/** Exchanges a product that is found by its tag. */
async function exchangeByTags(operator: Operator): Promise<void> {
  const { dice, world } = operator;
  const sold = finishedSales(world.backOffice).flatMap(({ sale }) => sale.fiscalItems);
  const tagged = dice.pick(sold.filter(({ epcTag }) => epcTag));
  for (const tag of world.sled.tags) tag.near = tag.epc.slice(3) === tagged?.epcTag?.slice(3);
  await operator.go("Menu", "Operações", "Troca", "SEGUIR", "Etiqueta RFID");
  await finish(operator);
}

/** Taps buttons at random. */
async function lookAround(operator: Operator): Promise<void> {
  for (let taps = 0; taps < 30; taps++) {
    const sight = await operator.see();
    const control = operator.dice.pick(sight.controls.filter(({ kind }) => kind === "button"));
    if (operator.dice.random(2) && control) operator.use(control);
    else operator.answer(sight);
  }
}

export const deeds: Record<string, Deed> = {
  sells: sell,
  "takes back a sale of today": takeBack(
    "Devolução",
    (operator, sale) => isOfToday(operator, sale) && hasUnits(sale) && isReversible(sale),
  ),
  "takes back an old sale": takeBack(
    "Devolução",
    (operator, sale) => !isOfToday(operator, sale) && hasUnits(sale) && isReversible(sale),
  ),
  "takes back what was just bought": regret,
  "annuls a sale": takeBack("Anulação", (operator, sale) => isOfToday(operator, sale) && isReversible(sale)),
  "exchanges something": takeBack("Troca", () => true),
  "exchanges by tags": exchangeByTags,
  "takes orders": loadOrders,
  "serves from the list of orders": serveFromList,
  "makes an order": makeOrder,
  "loads a gift card": loadGiftCard,
  "takes bills": payBills,
  "sells a recharge": sellRecharge,
  "sells to a member": sellToMember,
  "sells with services": sellWithServices,
  "sells from elsewhere": sellFromElsewhere,
  "sells with a coupon": sellWithCoupon,
  "lets a car out": letCarOut,
  "gives something away": giveAway,
  "hands over to another operator": changeOperator,
  "looks around": lookAround,
};
