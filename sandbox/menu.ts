import type { LineSource } from "../src/cart/CartItem";
import type { Business } from "../src/foundation/Business";
import type { PaymentMethodsCtrl } from "../src/payment/PaymentMethodsCtrl";
import { openCart } from "./cart";
import { settled } from "./devices/handClock";
import { product } from "./sale";

/** Opens the menu of payments for these products, by default for one that costs a hundred reais. */
export async function openMenu(business: Partial<Business> = {}, ...products: LineSource[]) {
  const world = await openCart(business, ...(products.length ? products : [product({ unitValue: 100 })]));
  // A payment can begin only once the cart has its discounts.
  await world.world.clock.advance(1000);
  return { ...world, menu: await reopenMenu(world) };
}

/** Opens the menu once more. Each visit has its own controller. */
export async function reopenMenu({ app }: Pick<Awaited<ReturnType<typeof openCart>>, "app">) {
  await app.screens.go("calderine.paymentmethods");
  await settled();
  return app.screens.current?.ctrl as PaymentMethodsCtrl;
}

/** Chooses the menu's first method. Returns the sale with the controller of the screen that this has opened. */
export async function chooseFirst<Ctrl>({ app, cart, menu, world }: Awaited<ReturnType<typeof openMenu>>) {
  await menu.choose(menu.activeMethods[0]);
  await settled();
  return {
    app,
    cart,
    world,
    ctrl: app.screens.current?.ctrl as Ctrl,
    screen: () => app.screens.current?.state.name,
    books: () => world.backOffice.data.books.entries.map(({ history }) => history.join()).join(),
  };
}
