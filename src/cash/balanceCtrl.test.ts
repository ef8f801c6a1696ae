import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { product, receive, signedIn } from "../../sandbox/sale";
import { disturb } from "../../sandbox/steer";
import { saleToClose } from "../fiscal/closing/sale";
import type { balanceCtrl } from "./balanceCtrl";

const PATH = "/v1/financial/balance/store";

async function open(body?: unknown, status: 200 | 500 = 200) {
  const world = await signedIn();
  const { app } = world;
  if (body) await disturb(world, { path: PATH, status, body });
  const show = async () => {
    await app.screens.go("calderine.balance");
    await settled();
    const ctrl = app.screens.current?.ctrl as balanceCtrl;
    return ctrl.balances.map(({ balance, lastUpdate, operatorCode }) => [operatorCode, balance, lastUpdate]);
  };
  return { world, app, show };
}

test("each operator stands there once with all his money, whole numbers first", async () => {
  const of = (operatorCode: string, balance: number, lastUpdate: string | null) => ({
    operatorCode,
    operatorName: "",
    balance,
    lastUpdate,
  });
  const { show } = await open({
    balances: [
      of("caixa", 1, "2024-03-05T22:30:00-03:00"),
      of("troco", 0, null),
      of("fundo", 2, "2024-03-05"),
      of("12", 0.1, "2024-03-05T12:00:00Z"),
      of("7", 5, "2024-11-25T12:00:00Z"),
      of("12", 0.2, "2024-03-09T12:00:00Z"),
    ],
  });
  expect(await show()).toEqual([
    ["7", 5, "25/11/2024"],
    ["12", 0.3, "5/3/2024"],
    ["caixa", 1, "5/3/2024"],
    ["troco", 0, "--"],
    ["fundo", 2, "5/3/2024"],
  ]);
});

test("when nobody knows them, the operator reads why and is back at the menu", async () => {
  const { app, show } = await open({}, 500);
  await show();
  expect(popupOf(app).request.message).toBe("Não foi possível obter saldo dos operadores.");
  await tap(app, "OK");
  await expect.poll(() => app.screens.current?.state.name).toBe("calderine.financial");
});

test("what was sold for cash lies in the drawer", async () => {
  const { app, show } = await open();
  const before = (await show())[0]?.[1];
  app.cartService.addItem(product({ unitValue: 49.9 }));
  receive(app, 20, { paymentCodeMethod: "DEBIT" });
  receive(app, 29.9);
  await app.closingService.close("sale", saleToClose(app));
  await app.screens.go("calderine.financial");
  expect((await show())[0]?.[1]).toBeCloseTo(Number(before) + 29.9, 5);
});
