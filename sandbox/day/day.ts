import { MathUtils } from "../../src/foundation/MathUtils";
import type { Order } from "../../src/order/Order";
import { paid } from "../backOffice/startingOrders";
import { epcOf } from "../devices/simulatedSled";
import { Dice } from "../dice";
import { type Disaster, disasters, everyDisaster } from "../disasters";
import { World } from "../world";
import { type Deed, deeds } from "./deeds";
import { disagreements } from "./disagreements";
import { type Promises, wrongGoods } from "./goods";
import { AppDied, ChangesMind, find, GivesUp, Operator } from "./Operator";
import { wrongPrices } from "./prices";
import { wrongRefunds } from "./refunds";
import { drawShop } from "./shop";
import { look } from "./sight";

const MINUTE = 60_000;

/** The disasters that often interrupt a task between a payment and its undo, or between a refund and its return. */
const untoldUndos: Disaster[] = ["it is refused, and then the app dies", "no call arrives for a while"];

/** Lives a day of so many deeds. The seed decides them all. Stops at the first fault and returns it with the story so far. */
export async function liveDay(
  seed: number,
  length: number,
): Promise<{ story: string[]; world: World; fault?: unknown }> {
  const dice = new Dice();
  dice.seed = seed;
  const { device, drawn, habits, settings } = drawShop(dice);
  const world = new World(device.platform ?? "Android");
  world.device.model = device.model ?? world.device.model;
  const operator = new Operator(world, dice);
  Object.assign(world.backOffice.data.settings, settings);
  world.backOffice.data.habits = habits;
  operator.tell(`has ${device.name}, in a shop with ${JSON.stringify({ ...drawn, ...habits })}`);
  stockUp(world);
  // In some shops this customer is an associate, who can only pay by his card.
  const associate = world.backOffice.data.customers.find(({ document }) => document === "12345678909");
  if (associate && dice.random(3) === 0) associate.avaliablePaymentMethods = ["EMPLOYEEE_CARD"];
  try {
    await operator.open();
    await operator.goHome();
    const midnight = dice.random(15);
    const promises: Promises = new Map();
    let isDone = true;
    for (let count = 0; count < length; count++) {
      if (count === midnight) beAlmostMidnight(operator);
      const name = isDone && dice.random(2) ? "sells" : dice.pick(Object.keys(deeds));
      operator.tell(`--- ${name}`);
      isDone = await carryOut(operator, deeds[name] as Deed);
      if (!isDone) continue;
      const faults = [
        ...operator.complaints,
        ...(await disagreements(world, operator.story)),
        ...wrongPrices(world.backOffice),
        ...wrongRefunds(world),
        ...wrongGoods(world, promises, operator.story),
      ];
      if (faults.length) return { story: operator.story, world, fault: faults.join("\n") };
    }
  } catch (fault) {
    return { story: operator.story, world, fault };
  }
  return { story: operator.story, world };
}

/** Adds enough telephones, headphones, tags and tickets for a long day, and makes the unpaid orders more varied. */
function stockUp({ backOffice, sled }: World): void {
  const unpaid = backOffice.data.orders.filter(
    (order) => order.status === "CHECKOUT" && !order.orderPayments,
  );
  for (const [place, order] of unpaid.entries()) {
    if (place % 2) order.orderPayments = [paid(10)];
    else if (order.fiscalItems.length) beCheaper(order);
    if (place % 3 === 1 && order.customer) beSent(order);
  }
  sled.tags = ["1001", "1002", "1008", "3002"].flatMap((code) =>
    Array.from({ length: 10 }, (_, place) => ({ epc: epcOf(code, place + 1), near: false })),
  );
  backOffice.data.parkingTickets = Array.from({ length: 30 }, (_, place) => ({ number: `E${place}` }));
  for (const product of backOffice.data.products.filter(({ productCode }) => /400[123]/.test(productCode)))
    product.units = Array.from({ length: 50 }, (_, place) =>
      withCheckDigit(`35${product.productCode}${String(place).padStart(8, "0")}`),
    );
}

function beCheaper(order: Order): void {
  order.discounts = [{ source: "RULE", type: "VALUE", value: 3, externalId: `W${order.orderNumber}` }];
  order.totalValue = MathUtils.subtract(order.totalValue, 3);
}

function beSent(order: Order): void {
  for (const line of order.fiscalItems) line.deliveryOption = "WAREHOUSE_DELIVERY";
  order.nonFiscalItems = [{ nonFiscalOperationType: "FREIGHT", description: "Frete", value: 25.9 }];
  order.totalValue = MathUtils.add(order.totalValue, 25.9);
}

function withCheckDigit(digits: string): string {
  const doubled = [...digits].map((digit, place) => Number(digit) * (1 + (place % 2)));
  const sum = doubled.reduce((total, each) => total + (each % 10) + Math.floor(each / 10), 0);
  return `${digits}${(10 - (sum % 10)) % 10}`;
}

/** Does one deed while something goes wrong, and gets ready for the next customer. False: the operator left it half way. */
async function carryOut(operator: Operator, deed: Deed): Promise<boolean> {
  const { dice, world } = operator;
  const disaster = dice.pick(dice.random(3) ? everyDisaster : untoldUndos);
  const nth = dice.random(disaster.includes("dies") ? 150 : 15);
  let end = () => false;
  const strike = () => {
    operator.strike = () => {};
    operator.tell(`(${disaster}, ${nth})`);
    end = disasters[disaster](world, nth);
  };
  operator.strike = () => {};
  // The disaster strikes at once or when money is taken, or not at all.
  if (dice.random(3)) operator.strike = strike;
  else if (dice.random(2)) strike();
  if (dice.random(2)) operator.patience = dice.random(40);
  const isLeft = (await survive(operator, () => deed(operator))) instanceof ChangesMind;
  // A disaster that struck only now would have no end.
  operator.strike = () => {};
  end();
  world.life.stepsLeft = Number.POSITIVE_INFINITY;
  if (isLeft && !(await survive(operator, () => operator.turnAway()))) return false;
  await survive(operator, () => operator.goHome());
  await world.clock.advance(2 * MINUTE);
  // A notice may have come up meanwhile, which the operator has to read.
  if (!find(look(world.app), "Menu")) await survive(operator, () => operator.goHome());
  // A card reader that hangs works again only after a restart of the app.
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

/** Does the work, and returns what ended it early, if anything did. */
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
