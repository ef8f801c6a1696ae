import { expect, test } from "vitest";
import { popupOf } from "../../../sandbox/operator";
import { product, signedIn } from "../../../sandbox/sale";
import { callsTo, disturb } from "../../../sandbox/steer";
import { Visit } from "../../shell/Visit";
import { showrooming } from "./showrooming";

const PATH = "/v1/freight/search/zipcode/list";
const shipment = { groups: [{ shipments: [{ price: 15 }] }] };
const chosen = product({ productCode: "1002", unitValue: 50, quantitySold: 2, weight: 0.6 });

async function open() {
  const world = await signedIn();
  const { app, clock } = world;
  const show = (item = chosen) => showrooming(app, new Visit(clock), item);
  return { world, app, cart: app.cartService.cart, show };
}

test("a sale's first product asks how it gets to the customer; the next ones know", async () => {
  const { world, app, cart, show } = await open();
  await show();
  expect(app.screens.current).toMatchObject({
    state: { name: "calderine.showroomingzipcode" },
    params: { currentItem: chosen },
  });

  app.cartService.addItem(product({ showrooming: true, unitValue: 120 }));
  app.cartService.replaceDiscount({ source: "RULE", value: 20 });
  cart.deliveryAddress = { zipCode: "01310100" };
  await disturb(world, { path: PATH, status: 200, body: [shipment] });
  await show();
  expect(app.screens.current).toMatchObject({
    state: { name: "calderine.showroomingitemfreightdetails" },
    params: { currentItem: chosen, freightQuote: [shipment] },
  });
  const [{ body }] = await callsTo(world, PATH);
  expect(body).toMatchObject({
    orderValue: 200,
    groups: [{ items: [{ sku: "1002", quantity: 1, price: 50, weight: 0.6 }] }],
  });
});

test("a product that can't be delivered is told", async () => {
  const { world, app, cart, show } = await open();
  app.cartService.addItem(product({ showrooming: true }));
  cart.deliveryAddress = { zipCode: "01310100" };
  await disturb(world, { path: PATH, status: 200, body: [{ groups: [{}, ...shipment.groups] }] });
  await show();
  expect(popupOf(app).request.message).toBe(
    "Nenhuma opção de entrega disponível para o produto: 'Camiseta', no CEP: '01.310-100'.",
  );
  void show({ ...chosen, weight: 0 });
  expect(popupOf(app).request.message).toContain("o item possui o peso inválido!");
  cart.orderRetrieved = true;
  void show();
  expect(popupOf(app).request.message).toContain("Há um pedido no carrinho.");
});
