import { expect, test } from "vitest";
import { openSale, product, signedIn } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";

test("products come with numbers where sums need them, or without", async () => {
  const world = await signedIn();
  const items = [
    { unitValue: "9.90", quantitySold: 7 },
    { unitValue: "?", productType: "MINIMUM_SALE_UNIT", minimumSaleUnit: null },
    { unitValue: null, productType: "MINIMUM_SALE_UNIT", minimumSaleUnit: "2.5" },
  ];
  await disturb(world, { path: "/v1/products/saleinfo", status: 200, body: { items } });
  expect((await world.app.productService.search({ code: "1" })).items).toMatchObject([
    { unitValue: 9.9, quantitySold: 1 },
    { unitValue: undefined, quantitySold: 1, minimumSaleUnit: 1 },
    { unitValue: undefined, quantitySold: 2.5, minimumSaleUnit: 2.5 },
  ]);
});

test("a product's picture is found by its EAN, or by its code where that is set", () => {
  const { app } = openSale();
  const { config } = app.configService;
  config.quorwebservices = { host: "retaguarda", port: 8443, secure: true };
  const item = product({ automationCode: "7891" });
  const address = () => app.productService.getProductImageUrl(item);
  expect(address()).toBe("https://retaguarda:8443/quor-webservices/v1/images/products/ean/7891/7891");
  config.business.product_url_code_type = "PRODUCT_CODE";
  expect(address()).toBe("https://retaguarda:8443/quor-webservices/v1/images/products/code/1001/1001");
});
