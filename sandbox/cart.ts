import type { CartCtrl } from "../src/cart/CartCtrl";
import type { LineSource } from "../src/cart/CartItem";
import type { Business } from "../src/foundation/Business";
import { settled } from "./devices/handClock";
import { signedIn } from "./sale";

/** Opens the cart with these products, on a terminal with these settings. */
export async function openCart(business: Partial<Business>, ...products: LineSource[]) {
  const world = await signedIn();
  const { app } = world;
  Object.assign(app.configService.config.business, business);
  app.configService.updateAppSettings();
  for (const each of products) app.cartService.addItem(each);
  await app.screens.go("calderine.cart");
  await settled();
  return { world, app, cart: app.cartService.cart, ctrl: app.screens.current?.ctrl as CartCtrl };
}
