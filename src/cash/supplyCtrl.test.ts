import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { onHandheld, signedIn } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import type { Popup } from "../shell/Popups";
import type { SupervisorForm } from "../shell/SupervisorForm";
import type { supplyCtrl } from "./supplyCtrl";

const PATH = "/v1/financial/cash/float-entry";
const ADVICE =
  "O suprimento pode ter sido registrado. Repita-o neste terminal: ele não será contado duas vezes.";
const NO_RECEIPT = "O suprimento foi registrado, mas não foi possível exibir o comprovante.";

/** Opens the screen for an operator with these permissions, who types 150 reais. */
async function open(permissions = ["cash-float-entry"]) {
  const world = await signedIn();
  const { app } = world;
  app.userService.currentUser.permissions = permissions;
  await app.screens.go("calderine.supply");
  await settled();
  const ctrl = app.screens.current?.ctrl as supplyCtrl;
  ctrl.supplyValue = 150;
  const numbers = () => app.configService.nsuControll.currentNSU();
  return { world, app, ctrl, numbers, first: numbers(), message: () => `${popupOf(app).request.message}` };
}
type Supply = Awaited<ReturnType<typeof open>>;

async function confirm({ app, ctrl }: Supply) {
  void ctrl.confirmar();
  void ctrl.confirmar();
  await settled();
  await tap(app, "OK");
}
const bodies = async ({ world }: Supply) => (await callsTo(world, PATH)).map(({ body }) => body);

test("money is entered once, under its own number; its receipt is printed, and the sale goes on", async () => {
  const supply = await open();
  const { app, ctrl, first, world } = supply;
  await confirm(supply);
  expect(app.popups.layers).toEqual([]);
  expect(await bodies(supply)).toMatchObject([
    {
      companyNumber: 1,
      storeNumber: "0012",
      operatorCode: "1001",
      authorizerCode: "1001",
      authorizerName: "Olívia Operadora",
      nsu: first,
      amount: 150,
      appInfo: { name: "Nerva Tolmo" },
    },
  ]);
  expect([ctrl.printDocument?.type, supply.numbers(), app.cartService.cart.nsu]).toEqual([
    "PDF",
    first + 1,
    first + 1,
  ]);
  const [printer] = world.backOffice.data.printers.splice(0);
  void ctrl.onPrintDocument();
  await settled();
  expect(supply.message()).toBe("Não foi possível obter impressoras disponíveis!");
  await tap(app, "OK");
  if (printer) world.backOffice.data.printers.push(printer);
  void ctrl.onPrintDocument();
  await settled();
  expect(supply.message()).toBe("Document impresso na impressora 'Caixa 1'");
  await tap(app, "Sair");
  await expect.poll(() => app.screens.current?.state.name).toBe("calderine.productsearch");
  const [paper] = world.backOffice.data.papers;
  expect(Buffer.from(paper?.content ?? "", "base64").toString()).toMatch(/Valor R\$ +150,00\n/);
});

test("whoever may not is asked for a supervisor each time, and nothing is entered without a yes", async () => {
  const supply = await open([]);
  const { app, ctrl } = supply;
  const authorise = async () => {
    void ctrl.confirmar();
    await settled();
    const { ctrl: form } = popupOf(app) as Popup & { ctrl: SupervisorForm };
    Object.assign(form, { username: "supervisor", password: "1234" });
    await tap(app, "Autorizar");
  };
  await authorise();
  expect(supply.message()).toContain("Confirmar o valor do suprimento?");
  await tap(app, "Cancelar");
  expect(await bodies(supply)).toEqual([]);
  await authorise();
  await tap(app, "OK");
  const authoriser = { authorizerCode: "1002", authorizerName: "Sérgio Supervisor" };
  expect(await bodies(supply)).toMatchObject([{ operatorCode: "1001", ...authoriser }]);
});

test("an entry that nobody answered is repeated under its number, and another amount is another entry", async () => {
  const supply = await open();
  const { app, ctrl, first, world } = supply;
  const failed = async (fault: object) => {
    await disturb(world, { path: PATH, ...fault });
    await confirm(supply);
    const message = supply.message();
    await tap(app, "OK");
    expect([supply.numbers(), ctrl.printDocument]).toEqual([first, undefined]);
    return message;
  };
  expect(await failed({ status: 400, body: {} })).toBe("Não foi possível obter saldo do operador.");
  // The next entry is made, but its answer is lost.
  expect(await failed({ drop: "answer" })).toBe(`Erro de comunicação com o Servidor. ${ADVICE}`);
  expect(await bodies(supply)).toMatchObject(Array(2).fill({ nsu: first, amount: 150 }));

  const enter = (amount: number) => app.userService.getCashInFlow(amount, app.userService.currentUser);
  await enter(250);
  // A sale takes the next number.
  app.cartService.initCart();
  await confirm(supply);
  expect((await bodies(supply)).at(-1)).toMatchObject({ nsu: first, amount: 150 });
  expect(ctrl.printDocument?.type).toBe("PDF");
  expect(world.backOffice.data.cashFloats.map(({ amount }) => amount)).toEqual([150, 250]);
});

test("an entry that nobody answered is still known after a restart, and other operators have their own", async () => {
  const world = await onHandheld();
  const enter = async (username: string, amount: number) => {
    const { cartService, userService } = world.app;
    await userService.login(username, "1234");
    cartService.initCart();
    return userService.getCashInFlow(amount, userService.currentUser);
  };
  await disturb(world, { path: PATH, delay: 60_000 });
  void enter("operador", 150);
  await world.clock.advance(1000);
  await world.restart().startUp.run();
  await enter("supervisor", 200);
  // An answer of 401 asks for a new sign-in. It doesn't say whether the back office has the cash float.
  await disturb(world, { path: PATH, status: 401 });
  await expect(enter("operador", 150)).rejects.toBeDefined();
  await settled();
  await enter("operador", 150);
  await enter("operador", 250);
  // The first request arrives only now.
  await world.clock.advance(60_000);
  expect(world.backOffice.data.cashFloats.map(({ amount }) => amount)).toEqual([200, 150, 250]);
});

test("an answer that comes late changes nothing about another operator's entry", async () => {
  const { app, world } = await open();
  const enter = async (username: string, amount: number) => {
    await app.userService.login(username, "1234");
    app.cartService.initCart();
    return app.userService.getCashInFlow(amount, app.userService.currentUser);
  };
  await disturb(world, { path: PATH, delay: 30_000 });
  void enter("operador", 150);
  await world.clock.advance(1000);
  await disturb(world, { path: PATH, drop: "answer" });
  await expect(enter("supervisor", 200)).rejects.toBeDefined();
  await world.clock.advance(30_000);
  await enter("supervisor", 200);
  await enter("operador", 250);
  expect(world.backOffice.data.cashFloats.map(({ amount }) => amount)).toEqual([200, 150, 250]);
});

test("whoever was signed out meanwhile hears that the money is entered, and his next sale keeps its number", async () => {
  const supply = await open();
  const { app, world } = supply;
  await disturb(world, { path: PATH, delay: 30_000 });
  await confirm(supply);
  await app.userService.expel();
  await app.userService.login("operador", "1234");
  app.cartService.initCart();
  const { nsu } = app.cartService.cart;
  await world.clock.advance(30_000);
  expect(supply.message()).toBe("O suprimento de R$\u00a0150,00 foi registrado.");
  expect(app.cartService.cart.nsu).toBe(nsu);
});

test("an entry is repeated for the store that it was made in, though the terminal has moved since", async () => {
  const supply = await open();
  await disturb(supply.world, { path: PATH, drop: "answer" });
  await confirm(supply);
  await tap(supply.app, "OK");
  Object.assign(supply.app.configService.config, { storeNumber: "0015", terminalNumber: 1 });
  await confirm(supply);
  expect(await bodies(supply)).toMatchObject(Array(2).fill({ storeNumber: "0012", terminalNumber: 7 }));
});

test("a repetition that is refused ends the matter: the operator may enter another amount", async () => {
  const { app, world } = await open();
  const enter = (amount: number) => app.userService.getCashInFlow(amount, app.userService.currentUser);
  await disturb(world, { path: PATH, drop: true });
  await expect(enter(5000)).rejects.toBeDefined();
  await disturb(world, { path: PATH, status: 400, body: { message: "Acima do limite." } });
  await expect(enter(5000)).rejects.toBeDefined();
  await enter(500);
  expect(world.backOffice.data.cashFloats).toMatchObject([{ amount: 500 }]);
});

test.each([
  ["no PDF", { printData: [] }],
  ["a PDF that can't be read", { pdfDocumentBase64PrintData: "?", printData: [] }],
  ["something else", { pdfDocumentBase64PrintData: 0, printData: "" }],
  ["nothing at all", undefined],
])("with %s the operator reads that the money is entered, and can't enter it again", async (_, body) => {
  const supply = await open();
  const { app, ctrl, first, world } = supply;
  await disturb(world, { path: PATH, status: 200, body });
  await confirm(supply);
  expect([supply.message(), supply.numbers()]).toEqual([NO_RECEIPT, first + 1]);
  await tap(app, "OK");
  expect([ctrl.printDocument?.type, ctrl.canPrint]).toEqual(["DUMMY", false]);
});

test.each<[whom: string, change: (supply: Supply) => unknown]>([
  ["another operator", ({ app }) => Object.assign(app.userService.currentUser as object, { id: "1002" })],
  ["the next day", ({ world }) => world.clock.sleep(24 * 60 * 60_000)],
])("the same amount is another entry for %s", async (_whom, change) => {
  const supply = await open();
  await disturb(supply.world, { path: PATH, drop: "answer" });
  await confirm(supply);
  await tap(supply.app, "OK");
  change(supply);
  await confirm(supply);
  expect(supply.world.backOffice.data.cashFloats).toHaveLength(2);
});
