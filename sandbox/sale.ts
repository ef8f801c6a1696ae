import type { App } from "../src/app";
import type { LineSource } from "../src/cart/CartItem";
import { saleToClose } from "../src/fiscal/closing/sale";
import type { Business } from "../src/foundation/Business";
import type { SalePayment } from "../src/payment/SalePayment";
import type { Transaction } from "../src/postsale/Transaction";
import { transactionOf } from "./backOffice/transactions";
import { configureTerminal } from "./configure";
import { World } from "./world";

/** Opens a new sale on a terminal of store 12, with an operator and these settings. */
export function openSale(business: Partial<Business> = {}) {
  const world = new World();
  const { app } = world;
  Object.assign(app.configService.config, { companyNumber: 1, storeNumber: 12, terminalNumber: "7" });
  Object.assign(app.configService.config.business, business);
  app.userService.currentUser = { username: "operador", name: "Olívia Operadora" };
  app.cartService.initCart();
  return { world, app, sale: app.cartService, cart: app.cartService.cart };
}

/** Opens a configured terminal of the stand-in store, with an operator signed in and a new sale. */
export async function signedIn(world = new World()): Promise<World> {
  await configureTerminal(world.app, "http://retaguarda:8080");
  await world.app.userService.login("operador", "1234");
  world.app.cartService.initCart();
  return world;
}

/** Does the same on a handheld, and starts its app first. */
export async function onHandheld(world = new World("Android")): Promise<World> {
  await world.app.startUp.run();
  return signedIn(world);
}

/** A product to sell, by default for ten reais. */
export function product(fields: Partial<LineSource> = {}): LineSource {
  return { productCode: "1001", productDescription: "Camiseta", unitValue: 10, quantitySold: 1, ...fields };
}

/** Lets the sale receive this amount, by default in cash. */
export function receive(
  { paymentService }: App,
  paymentValue: number,
  record: Partial<SalePayment> = {},
): void {
  const { type = "SaleGenericPayment", paymentCodeMethod = "CASH" } = record;
  paymentService.initPayment(paymentCodeMethod, paymentValue);
  paymentService.receive({ ...record, type, paymentCodeMethod, paymentValue });
}

/** Sells this for cash, and opens the next sale. Returns the finished one as the back office knows it. */
export async function sell({ app, backOffice }: World, ...lines: LineSource[]): Promise<Transaction> {
  const { cartService, closingService } = app;
  for (const line of lines) cartService.addItem(line);
  receive(app, cartService.cart.totalValue);
  await closingService.close("sale", saleToClose(app));
  cartService.initCart();
  const sold = backOffice.data.sales.at(-1);
  if (!sold) throw new Error("The back office knows no sale");
  return transactionOf(backOffice, sold);
}
