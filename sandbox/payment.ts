import type { App } from "../src/app";
import { CardDialogue } from "../src/eft/CardDialogue";
import { cardRecord } from "../src/eft/cardRecord";
import type { Business } from "../src/foundation/Business";
import type { CurrentPayment } from "../src/payment/CurrentPayment";
import type { Screen } from "../src/shell/Screens";
import type { ScreenName } from "../src/shell/states";
import { settled } from "./devices/handClock";
import { popupOf, tap } from "./operator";
import { onHandheld, product } from "./sale";
import type { World } from "./world";

/** A sale of one product, as far as the screen that takes its payment. */
export async function openPayment<Ctrl>(
  { app }: World,
  unitValue: number,
  screen: ScreenName,
  { method, ...params }: { method?: string; [param: string]: unknown } = {},
): Promise<Ctrl> {
  app.cartService.addItem(product({ unitValue }));
  if (method) app.paymentService.start(method, unitValue);
  await app.screens.go<ScreenName>(screen, params);
  return app.screens.current?.ctrl as Ctrl;
}

/** Takes the payment in hand by card. Fails when it comes to nothing. */
export async function payByCard(app: App, amount: number): Promise<void> {
  const { paymentService, screens } = app;
  const received = paymentService.take((screens.current as Screen).visit, {
    ask: (givenUp) => new CardDialogue(app).run({ transactionType: 1, amount }, givenUp),
    record: (result) => cardRecord(app, paymentService.currentPayment as CurrentPayment, result),
  });
  if (!(await received)) throw new Error("Cancelled");
}

/** A sale of this value at a handheld with these switches, and what a test wants to know of its payments. */
export async function saleToPay(value: number, business: Partial<Business> = {}) {
  const world = await onHandheld();
  const { app } = world;
  Object.assign(app.configService.config.business, business);
  app.cartService.addItem(product({ unitValue: value }));
  // The sale's end is another matter.
  app.closingService.close = () => new Promise(() => {});
  return {
    world,
    app,
    cart: app.cartService.cart,
    async show<Ctrl>(screen: ScreenName, params?: object): Promise<Ctrl> {
      await app.screens.go<ScreenName>(screen, params);
      await settled();
      return app.screens.current?.ctrl as Ctrl;
    },
    /** What the operator reads, popup after popup. He agrees to all, but for what contains `refused`. */
    async read(refused?: string): Promise<string[]> {
      const texts: string[] = [];
      await world.clock.advance(5000);
      while (app.popups.layers.some(({ kind }) => kind === "popup")) {
        const [text = ""] = `${popupOf(app).request.message}`.replaceAll("\u00a0", " ").split("<br>");
        texts.push(text);
        await tap(app, refused && text.includes(refused) ? "Cancelar" : "OK");
        await world.clock.advance(5000);
      }
      return texts;
    },
    screen: () => app.screens.current?.state.name.replace("calderine.", ""),
    paid: () => app.cartService.cart.salePayments.map(({ paymentValue }) => paymentValue),
    /** Of each payment at its provider: how much, and what was done about it. */
    books: () => world.backOffice.data.books.entries.map(({ history, value }) => `${value} ${history}`),
  };
}
