import { expect, test } from "vitest";
import type { Fault } from "../backOffice/Steering";
import { Dice } from "../dice";
import { fullShop } from "../fullShop";
import { loadScreens } from "../loadScreens";
import { callsTo, disturb } from "../steer";
import { World } from "../world";
import { disagreements } from "./disagreements";
import { find, Operator } from "./Operator";

const SECOND = 1000;

/** A shop that asks many services about each sale. */
const settings = {
  ...fullShop,
  "calderine.business.check-signin-before-sale": true,
  "calderine.business.customer-identification-types": "CPF",
  "calderine.business.discount-screen-required-enabled": true,
  "calderine.business.favorite-products-enabled": true,
  "calderine.business.product-details-enabled": true,
  "calderine.business.product-medias-enabled": true,
  "calderine.business.promo-voucher-balance-enabled": true,
  "calderine.business.promotion-engine-enabled": true,
  "calderine.business.sox-enabled": true,
};

/** Without these a shop can't open, find products or known customers, or close a sale. */
const indispensable = /register|app-config|signin-config|products\/saleinfo|customer\/list|salesintegration/;

/** An operator who never hesitates. */
const steady = Object.assign(new Dice(), { random: () => 1, pick: <T>(list: readonly T[]) => list[0] as T });

/**
 * Sells the product twice with this fault. Returns which addresses were called, how long the operator has waited in the
 * second sale, and what is wrong.
 */
async function sellTwice(code: string, fault?: Omit<Fault, "times">) {
  const world = new World("Android");
  const { app, backOffice, clock } = world;
  Object.assign(backOffice.data.settings, settings);
  const operator = new Operator(world, steady);
  await operator.open();
  if (fault) await disturb(world, { ...fault, times: 1000 });
  await operator.goHome();
  const { currentUser } = app.userService;
  let wait = 0;
  for (let sale = 0; sale < 2; sale++) {
    const start = clock.now().getTime();
    const before = operator.story.length;
    await operator.go("Menu", "Identificar Cliente");
    await operator.reach((sight) => find(sight, "Cliente identificado"), "the customer");
    await operator.go("Menu", "Consultar Produtos", ["Código", code], "Pesquisar", "Adicionar ao carrinho");
    await operator.reach(() => app.cartService.cart.fiscalItems[0], "the product");
    await operator.go("Carrinho", "FINALIZAR", "Pagar", "Débito");
    await operator.reach((sight) => find(sight, "Nova venda"), "the receipt");
    // Each tap takes the operator two seconds.
    const taps = operator.story.slice(before).filter((told) => !told.includes("reads:"));
    wait = clock.now().getTime() - start - taps.length * 2 * SECOND;
    await operator.goHome();
  }
  await clock.advance(120 * SECOND);
  const wrong = await disagreements(world, operator.story);
  if (backOffice.data.sales.length !== 2) wrong.push("a sale is missing");
  if (app.userService.currentUser !== currentUser) wrong.push("the operator was signed out");
  const paths = new Set((await callsTo(world, "")).map(({ path }) => path));
  return { paths: [...paths], wait, wrong };
}

test.each([
  ["answers with 503", { status: 503 }],
  ["doesn't answer", { delay: 24 * 60 * 60 * SECOND }],
] as const)("when one service %s, the shop sells on, and waits for it only once", async (_, fault) => {
  await loadScreens();
  const tried = new Set<string>();
  const faults: string[] = [];
  // There are discounts by rule for the first product, and warranties for the second.
  for (const code of ["4003", "4004"]) {
    const usual = await sellTwice(code);
    faults.push(...usual.wrong);
    for (const path of usual.paths.filter((each) => !tried.has(each) && !indispensable.test(each))) {
      tried.add(path);
      const attempt = sellTwice(code, { path, ...fault });
      const { wait, wrong } = await attempt.catch((failure) => ({ wait: 0, wrong: [`${failure}`] }));
      if (wait > usual.wait + 10 * SECOND) wrong.push(`the second sale waits ${wait / SECOND} s`);
      faults.push(...wrong.map((what) => `${path}: ${what}`));
    }
  }
  expect(faults).toEqual([]);
});
