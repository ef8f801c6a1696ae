import { expect, test } from "vitest";
import { popupOf, tap } from "../../../sandbox/operator";
import { openSale } from "../../../sandbox/sale";
import type { Seller } from "../SaleCart";

test("the calling screen has the sale's seller, or what is typed of him, while the popup is open", async () => {
  const { app, sale } = openSale();
  const screen: { sellerDetails?: Seller | undefined } = {};
  const search = { text: "Pesquisar", onTap: () => ({ answer: screen.sellerDetails?.login }) };
  const popup = sale.showSellerDialog([search], screen);
  expect(screen.sellerDetails).toEqual({});
  Object.assign((popupOf(app).ctrl as { seller: Seller }).seller, { login: "2001" });
  await tap(app, "Pesquisar");
  expect([await popup, screen.sellerDetails]).toEqual(["2001", undefined]);

  sale.registerSellerToSaleItems({ login: "2001", name: "Vânia" });
  sale.showSellerDialog(undefined, screen);
  expect(screen.sellerDetails).toMatchObject({ name: "Vânia" });
  await tap(app, "Fechar");
  expect(screen.sellerDetails).toBeUndefined();
});
