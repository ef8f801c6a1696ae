import { BackOffice } from "../sandbox/backOffice/BackOffice";
import { configureTerminal } from "../sandbox/configure";
import { product } from "../sandbox/sale";
import { openPage } from "../src/page";
import { browserPlatform } from "../src/platform/browser/browserPlatform";
import { wireOver } from "../src/platform/browser/fetchWire";
import { offer } from "./measure";

/** The app itself, with a back office in the same page. */
async function open(): Promise<void> {
  const backOffice = new BackOffice();
  const http = wireOver(async (url, request) => backOffice.fetch(new Request(url, request)));
  const app = await openPage({ ...(await browserPlatform()), http, console: undefined });
  await configureTerminal(app, "http://retaguarda:8080");
  app.configService.config.business.item_multiplication_enabled = true;
  await app.userService.login("operador", "1234");

  const { cartService, productService, screens } = app;
  const scrollToEnd = async () => {
    document.querySelector("main")?.scrollTo(0, 1e9);
    await new Promise((go) => setTimeout(go, 500));
  };
  offer({
    async open(lines) {
      cartService.initCart();
      for (let line = 1; line <= lines; line++)
        cartService.addItem(product({ productCode: `${line}`, productDescription: `Produto ${line}` }));
      await screens.go("calderine.cart");
      await scrollToEnd();
      await scrollToEnd();
    },
    async search(productDescription) {
      backOffice.data.products = [{ productCode: "novo", productDescription, unitValue: 10 }];
      const { items = [] } = await productService.search({ code: "novo" });
      return () => items.forEach((item) => void cartService.doAddToCart({ ...item, quantitySold: 1 }));
    },
    async removeLast() {
      cartService.removeItem(cartService.cart.fiscalItems.length - 1);
      screens.onFetched?.();
    },
  });
}

void open();
