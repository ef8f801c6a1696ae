import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import type { Play } from "../../sandbox/devices/simulatedReader";
import { popupOf, tap } from "../../sandbox/operator";
import { onHandheld } from "../../sandbox/sale";
import { callsTo } from "../../sandbox/steer";
import type { CustomerChipSearchCtrl } from "./CustomerChipSearchCtrl";
import type { CustomerDetails } from "./CustomerDetails";

const MENU = "calderine.customermenu";

/** Opens the screen from the menu, with a card reader that does this. */
async function open(play: Play, provider = "Quor") {
  const world = await onHandheld();
  const { app } = world;
  app.configService.config.tefserver.provider = provider;
  await app.screens.go(MENU);
  world.tef.plays.push(play);
  await app.utilService.navigateForward("calderine.customerchipsearch");
  await settled();
  const shown = () => app.screens.current?.state.name;
  return { world, app, shown, ctrl: app.screens.current?.ctrl as CustomerChipSearchCtrl };
}

test("a card that was read finds its holder", async () => {
  const { app, shown, world } = await open(async (turn) => {
    turn.finish({ Trilha2: "6060110000000017=29121010000000000000" });
  });
  const [{ query }] = await callsTo(world, "/v1/customer/list");
  expect(query).toMatchObject({ searchType: "CHIP", searchValue: "6060110000000017" });
  await settled();
  const [window] = app.popups.layers;
  if (window?.kind === "window") void (window.ctrl as CustomerDetails).confirm();
  await expect.poll(shown).toBe("calderine.cart");
  expect(app.cartService.cart.customer?.name).toBe("Cliente Exemplo");
});

const NO_TRACK = "Erro ao obter dados do cartão. Retorno do pinpad inválido.";
test.each<[Play, message: string]>([
  [async (turn) => turn.refuse("CARTAO INVALIDO"), "CARTAO INVALIDO"],
  [async (turn) => turn.refuse(""), "Não foi possível ler cartão."],
  [async (turn) => turn.finish(), NO_TRACK],
  [async (turn) => turn.finish({ Trilha2: "1" }), "Nenhum cliente encontrado com o documento informado"],
])("after %s the operator reads %s, and chooses another way", async (play, message) => {
  const { app, shown } = await open(play);
  expect(popupOf(app).request.message).toBe(message);
  await tap(app, "OK");
  await expect.poll(shown).toBe(MENU);
});

test("a reader that can be told to stop lets the operator go back; so does one that says nothing", async () => {
  const waits: Play = async (turn) => {
    await turn.show("INSIRA O CARTAO");
  };
  expect((await open(waits, "SoftwareExpress")).ctrl.isEFTBackButtonVisible()).toBe(true);
  const { ctrl, shown, world } = await open(waits);
  expect(ctrl.isEFTBackButtonVisible()).toBe(false);
  await world.clock.advance(60_000);
  expect(ctrl.isEFTBackButtonVisible()).toBe(true);
  void ctrl.goBack();
  await world.clock.advance(30_000);
  await expect.poll(shown).toBe(MENU);
});
