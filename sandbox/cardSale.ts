import type { App } from "../src/app";
import { World } from "./world";

/**
 * Opens a new sale on a terminal with a card reader of this provider. Works also with a world that has been restarted.
 */
export async function cardSale(provider = "Quor", world = new World("Android")): Promise<World> {
  const { app } = world;
  const { config } = app.configService;
  Object.assign(config, { companyNumber: 1, storeNumber: "0012", terminalNumber: 7 });
  config.tefserver = { host: "tef.loja", port: 4096, secure: false, provider };
  await app.paymentProcessor.initialize();
  await signIn(app);
  return world;
}

/** Signs an operator in as the sign-in screen does, but without a back office. */
async function signIn(app: App): Promise<void> {
  app.paymentProcessor.undoAbandoned();
  app.userService.currentUser = { username: "operador", id: "1001" };
  app.cartService.initCart();
  app.paymentProcessor.tellUncertain();
}
