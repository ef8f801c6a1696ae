import { allMethods } from "../../src/payment/menu/methods";
import { paid } from "../backOffice/startingOrders";
import { epcOf } from "../devices/simulatedSled";
import { Dice } from "../dice";
import { disasters, everyDisaster } from "../disasters";
import { fullShop } from "../fullShop";
import { World } from "../world";
import { type Deed, deeds } from "./deeds";
import { disagreements } from "./disagreements";
import { AppDied, ChangesMind, GivesUp, Operator } from "./Operator";
import { wrongPrices } from "./prices";

const MINUTE = 60_000;

const screens = import.meta.glob([
  "../../src/views/**/*.tsx",
  "../../src/*/**/*Ctrl*.ts",
  "!../../src/**/*.test.ts",
]);

/** The code of all screens: the clock of a day does not wait for it. */
export async function loadScreens(): Promise<void> {
  await Promise.all(Object.values(screens).map((load) => load()));
}

/** Settings that shops differ in. */
const switches: Record<string, unknown[]> = {
  "calderine.tefserver.provider": ["Quor", "SoftwareExpress"],
  "calderine.business.allow-generate-order": [true, false],
  "calderine.business.campaign-enabled": [true, false],
  "calderine.business.promotion-engine-enabled": [true, false],
  "calderine.business.payment-plan-enabled": [true, false],
  "calderine.business.reserve-product-required-enabled": [true, false],
  "calderine.business.multiple-orders-enabled": [true, false],
  "calderine.business.payment-link.service-provider": ["QUOR_BRISTO_LINK", "PAGAR_ME"],
  "calderine.business.payment_auth_methods": ["", "TOTVSCARD_CREDIT_BOOK=FACE_DETECTION"],
  "calderine.business.payment_auth_providers": ["TOTVSCARD_CREDIT_BOOK=CORVANE_V1"],
  "calderine.business.price_change_behavior": ["NONE", "CONSTRAINED_PRICE"],
  "calderine.business.price_override": [true, false],
  "calderine.business.item-multiplication-enabled": [true, false],
  "calderine.business.scan-order-sold-in-store-items": [true, false, false],
  "calderine.business.disable-order-redemption-calculation": [true, false],
  "calderine.business.apply-charges-on-payment-value": [true, false],
  "calderine.business.auto-select-unique-event": [true, false],
  "calderine.business.partials-payments-enabled": [true, true, false],
  "calderine.business.allow-different-customers-on-orders": [true, false],
  "calderine.business.available-billing-payment-methods": ["DEBIT", "DEBIT CASH CREDIT QR_QUOR"],
  "calderine.business.enables-rfid-reading": [true, false, false],
  "calderine.business.enables-exchange-rfid-reading": [true, false],
  "calderine.business.operations": [
    "EXCHANGE;RETURN;DONATION;BILLING_PAYMENT;ANNULMENT",
    "EXCHANGE_V2;RETURN;DONATION;BILLING_PAYMENT;ANNULMENT",
    "EXCHANGE_V3;RETURN;DONATION;BILLING_PAYMENT;ANNULMENT",
  ],
};

/**
 * A day of this many deeds, by chance that the seed decides. Gives the first thing that is wrong, with all that happened
 * until then.
 */
export async function liveDay(
  seed: number,
  length: number,
): Promise<{ story: string[]; world: World; fault?: unknown }> {
  const dice = new Dice();
  dice.seed = seed;
  const world = new World("Android");
  const operator = new Operator(world, dice);
  const { settings } = world.backOffice.data;
  Object.assign(settings, fullShop);
  settings["calderine.business.available-payment-methods"] = allMethods
    .filter(({ exclusive }) => !exclusive)
    .map(({ id }) => id)
    .join(" ");
  for (const [name, values] of Object.entries(switches)) {
    settings[name] = dice.pick(values);
    operator.tell(`${name}: ${settings[name]}`);
  }
  stockUp(world);
  // An associate pays by his card alone.
  const associate = world.backOffice.data.customers.find(({ document }) => document === "12345678909");
  if (associate && dice.random(3) === 0) associate.avaliablePaymentMethods = ["EMPLOYEEE_CARD"];
  try {
    await operator.open();
    await operator.goHome();
    const midnight = dice.random(15);
    let isDone = true;
    for (let count = 0; count < length; count++) {
      if (count === midnight) beAlmostMidnight(operator);
      const name = isDone && dice.random(2) ? "sells" : dice.pick(Object.keys(deeds));
      operator.tell(`--- ${name}`);
      isDone = await carryOut(operator, deeds[name] as Deed);
      const notices = operator.story.filter((told) => /interrompid[ao]/.test(told)).length;
      if (!isDone) continue;
      const faults = [...(await disagreements(world, notices)), ...wrongPrices(world.backOffice)];
      if (faults.length) return { story: operator.story, world, fault: faults.join("\n") };
    }
  } catch (fault) {
    return { story: operator.story, world, fault };
  }
  return { story: operator.story, world };
}

/** Enough telephones, headphones, tags and tickets for a long day, and orders that have paid something. */
function stockUp({ backOffice, sled }: World): void {
  for (const [place, order] of backOffice.data.orders.entries())
    if (order.status === "CHECKOUT" && place % 2) order.orderPayments ??= [paid(10)];
  sled.tags = ["1001", "1002", "1008", "3002"].flatMap((code) =>
    Array.from({ length: 10 }, (_, place) => ({ epc: epcOf(code, place + 1), near: false })),
  );
  backOffice.data.parkingTickets = Array.from({ length: 30 }, (_, place) => ({ number: `E${place}` }));
  for (const product of backOffice.data.products.filter(({ productCode }) => /400[123]/.test(productCode)))
    product.units = Array.from({ length: 50 }, (_, place) =>
      withCheckDigit(`35${product.productCode}${String(place).padStart(8, "0")}`),
    );
}

function withCheckDigit(digits: string): string {
  const doubled = [...digits].map((digit, place) => Number(digit) * (1 + (place % 2)));
  const sum = doubled.reduce((total, each) => total + (each % 10) + Math.floor(each / 10), 0);
  return `${digits}${(10 - (sum % 10)) % 10}`;
}

/** One deed with all that may go wrong, and what follows until the next customer comes. False: it was left half way. */
async function carryOut(operator: Operator, deed: Deed): Promise<boolean> {
  const { dice, world } = operator;
  const disaster = dice.pick(everyDisaster);
  const nth = dice.random(disaster.includes("dies") ? 150 : 15);
  let end = () => false;
  const strike = () => {
    operator.strike = () => {};
    operator.tell(`(${disaster}, ${nth})`);
    end = disasters[disaster](world, nth);
  };
  operator.strike = () => {};
  // Either at once, or when it comes to money.
  if (dice.random(3)) operator.strike = strike;
  else if (dice.random(2)) strike();
  if (dice.random(2)) operator.patience = dice.random(25);
  const isLeft = (await survive(operator, () => deed(operator))) instanceof ChangesMind;
  end();
  world.life.stepsLeft = Number.POSITIVE_INFINITY;
  if (isLeft && !(await survive(operator, () => operator.turnAway()))) return false;
  await survive(operator, () => operator.goHome());
  await world.clock.advance(2 * MINUTE);
  // A card reader that has hung up itself is of no use before the next start.
  if (world.tef.turns.some(({ isOver }) => !isOver)) await startAgain(operator, "the reader hangs");
  return true;
}

async function startAgain(operator: Operator, why: string): Promise<void> {
  operator.tell(why);
  operator.world.restart();
  await operator.open();
  await operator.goHome();
  await operator.world.clock.advance(MINUTE);
}

/** Gives what ended the work too early. */
async function survive(operator: Operator, work: () => Promise<void>): Promise<unknown> {
  try {
    await work();
  } catch (end) {
    if (end instanceof ChangesMind) operator.tell("changes his mind");
    else if (end instanceof GivesUp) operator.tell(`gives up: ${end.message}`);
    else if (end instanceof AppDied) await startAgain(operator, "the app dies");
    else throw end;
    return end;
  }
}

function beAlmostMidnight({ world: { clock } }: Operator): void {
  clock.sleep(new Date(clock.now()).setHours(23, 59, 0, 0) - clock.now().getTime());
}
