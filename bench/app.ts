import { configureTerminal } from "../sandbox/configure";
import { openPage } from "../src/page";
import { browserPlatform } from "../src/platform/browser/browserPlatform";
import { offer } from "./measure";

/** The app itself, at the back office that the page's address names. */
async function open(): Promise<void> {
  const app = await openPage({ ...(await browserPlatform()), console: undefined });
  await configureTerminal(app, location.search.slice(1));
  app.configService.config.business.item_multiplication_enabled = true;
  await app.fetchSaleServices();
  await app.userService.login("operador", "1234");

  const { cartService, productService, screens } = app;
  offer({
    async open(lines) {
      cartService.initCart();
      for (let line = 1; line <= lines; line++)
        cartService.addItem({
          productCode: `P${line}`,
          productDescription: `Produto ${line}`,
          unitValue: 10,
          quantitySold: 1,
        });
      await screens.go("calderine.cart");
      // What comes into sight is drawn, and the list may be longer for it.
      for (let time = 0; time < 3; time++) {
        document.querySelector("main")?.scrollTo(0, 1e9);
        await new Promise((go) => setTimeout(go, 500));
      }
    },
    async search() {
      const { items = [] } = await productService.search({ code: "1001" });
      return () => {
        for (const item of items) void cartService.doAddToCart({ ...item, quantitySold: 1 });
      };
    },
    async removeLast() {
      await new Promise<void>((removed) => {
        app.platform.clock.after(0, () => {
          cartService.removeItem(cartService.cart.fiscalItems.length - 1);
          removed();
        });
      });
    },
  });
}

void open();
