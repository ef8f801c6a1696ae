import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { product, receive, signedIn } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";
import { World } from "../../sandbox/world";
import type { App } from "../app";

const LINK = "nervatolmo://supervisor:1234@quor/orderretrieval?storeNumber=0012&externalOrderNumber=7001";

/** Opens a terminal with a sale in its cart, runs `prepare`, and then opens the app by this link. */
async function follow(link: string, prepare: (app: App, world: World) => unknown = () => {}) {
  const world = new World("Android");
  const { app } = world;
  void app.startUp.run();
  await expect.poll(() => app.paymentProcessor.isInitialized()).toBe(true);
  await signedIn(world);
  app.cartService.addItem(product({ productCode: "1007", unitValue: 59.9 }));
  await app.screens.go("calderine.cart");
  const log: string[] = [];
  app.logService.add({ log: (_level, message) => log.push(`${message}`) });
  await prepare(app, world);
  world.device.emit("link", link);
  await settled();
  await settled();
  return {
    world,
    app,
    log,
    screen: () => app.screens.current?.state.name,
    sold: () => app.cartService.cart.fiscalItems.map(({ productCode }) => productCode),
    read: () => `${popupOf(app).request.title}: ${popupOf(app).request.message}`,
  };
}

test("the order of a link is the sale of its operator, and nobody learns his password", async () => {
  const { app, log, screen, sold } = await follow(LINK.replace("/orderretrieval", "$&/"));
  await expect.poll(sold).toEqual(["1101"]);
  expect([screen(), app.userService.currentUser.username]).toEqual(["calderine.cart", "supervisor"]);
  expect(app.fields.externallyLoadedApp).toBe(true);
  expect(log.filter((text) => text.startsWith("URI externa"))).toHaveLength(2);
  expect(log.join()).toContain("nervatolmo://supervisor:*****@quor");
  expect(log.join()).not.toContain("1234");
});

const NOT_HERE = "Não é permitido carregamento externo na tela atual!";

test.each<[refusal: string, link: string, prepare?: (app: App) => unknown]>([
  [
    "A configuração deste dispositivo está incompleta! Favor realizar uma nova configuração!",
    LINK,
    (app) => (app.configService.config.configLoaded = false),
  ],
  [
    "O host do Quor WebServices atual 'outra' difere da última configuração 'retaguarda'.  Favor realizar uma reconfiguração.",
    LINK,
    (app) => (app.configService.config.quorwebservices.host = "outra"),
  ],
  [NOT_HERE, LINK, (app) => app.screens.go("calderine.paymentmethods")],
  [NOT_HERE, LINK, (app) => receive(app, 20)],
  [NOT_HERE, LINK, (app) => app.paymentService.initPayment("CASH", 20)],
  [
    NOT_HERE,
    LINK,
    (app) => (app.closingService.current = { road: "sale", nsu: 100, step: "send", data: {} }),
  ],
  ["Requisição inválida!", ""],
  ["Protocolo inválido: 'https'.", LINK.replace("nervatolmo", "https")],
  ["Host inválido: 'outro'.", LINK.replace("quor", "outro:8080")],
  ["Requisição inválida: ação remota não enviada!", "nervatolmo://supervisor:1234@quor"],
  [
    "Requisiçao inválida: ação remota desconhecida: '/orderretrieval/7001'.",
    LINK.replace("/orderretrieval", "$&/7001"),
  ],
  ["Usuário / senha não enviados.", LINK.replace(":1234", "")],
  ["Dados de busca não enviados!", LINK.replace(/\?.*/, "")],
  ["Número da loja não enviado!", LINK.replace("storeNumber", "loja")],
  ["Número do pedido externo não enviado!", LINK.replace("externalOrderNumber", "pedido")],
])("a link is refused, and the sale goes on: %s", async (refusal, link, prepare) => {
  const { read, screen, sold, app } = await follow(link, prepare);
  expect(read()).toBe(`Erro ao carregar aplicação externamente: ${refusal}`);
  await tap(app, "Sair");
  expect([screen(), sold()]).toEqual([expect.stringMatching(/^calderine/), ["1007"]]);
});

test("a login with signs that an address writes otherwise is read, and hidden, too", async () => {
  const { log, read } = await follow(LINK.replace("supervisor:1234", "ana%40loja:10%:a@b%2Fc"), (_, world) =>
    disturb(world, { path: "/signin-config", status: 403, body: { message: "Não." } }),
  );
  expect(read()).toBe("Erro ao resgatar pedido externo: Não.");
  expect(log.join()).toContain("nervatolmo://ana%40loja:*****@quor/orderretrieval?");
});

test.each<[reason: string, link: string, path?: string]>([
  ["Usuário ou senha inválidos.", LINK.replace("1234", "4321")],
  ["Não foi possível se autenticar no servidor!", LINK, "/signin-config"],
  ["Pedido 8000 não encontrado.", LINK.replace("7001", "8000")],
  ["Não foi possível resgatar pedido no servidor!", LINK, "/v1/orders/external-order/show/0012/7/7001"],
  ["Pedido não pode ser resgatado! Pedido destino loja '0015'. Loja atual: '0012'!", LINK],
])("a link that can't be followed closes the app: %s", async (reason, link, path) => {
  const { app, read, world } = await follow(link, async (_, { backOffice, ...world }) => {
    if (reason.includes("0015")) backOffice.data.orders[10].destinationStoreNumber = "0015";
    if (path) await disturb({ backOffice, ...world }, { path, status: 500, body: {} });
  });
  expect(read()).toBe(`Erro ao resgatar pedido externo: ${reason}`);
  expect(world.device.closed).toBe(false);
  await tap(app, "Sair");
  expect([world.device.closed, app.fields.externallyLoadedApp]).toEqual([true, false]);
});

test("without an operator the sign-in stays, and the link is not followed", async () => {
  const { screen } = await follow(LINK, (app) => app.userService.logout(true));
  expect(screen()).toBe("login");
});
