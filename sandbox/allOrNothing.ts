import { expect, test } from "vitest";
import type { Closing } from "../src/fiscal/ClosingService";
import { StoredRecord } from "../src/foundation/StoredRecord";
import type { PaymentQueueEntry } from "../src/payment/queue/PaymentQueueEntry";
import { type Disaster, disasters, everyDisaster, onCall } from "./disasters";
import { loadScreens } from "./loadScreens";
import { product, sell as sellNext } from "./sale";
import { atWork, openTerminal, serve } from "./shift";
import { World } from "./world";

const SECOND = 1000;
const MINUTE = 60 * SECOND;

type Deed = (world: World) => unknown;

interface Circumstances {
  /** The provider of the card reader. */
  provider?: string;
  /**
   * The total of a sale that can be found again. With it the sale is tried once more, and must be paid exactly once.
   */
  due?: number;
}

/**
 * Makes a test for each disaster. It strikes at the first call, then at the second, and so on until no call is left.
 * Each time the sale must be made with all its payments, or not at all.
 */
export function allOrNothing(what: string, sell: Deed, circumstances?: Circumstances): void {
  test.each(everyDisaster)(`${what}, whenever %s: all or nothing`, async (disaster) => {
    const fault = await firstFault(disaster, sell, circumstances);
    expect(fault, fault).toBeUndefined();
  });
}

async function firstFault(
  disaster: Disaster,
  sell: Deed,
  { due, provider }: Circumstances = {},
): Promise<string | undefined> {
  await loadScreens();
  for (let nth = 0; nth < 300; nth++) {
    const { read, saysYes, struck, world } = await strike(disaster, nth, sell, provider);
    const lost = disaster === "every answer is lost from then on" ? 5 : 1;
    const isSold = isMade(world);
    const [fault] = [
      ...(await faults(world, read, struck ? lost : 0)),
      ...(due === undefined || isInDoubt(read) ? [] : await faultOfRepetition(world, sell, due)),
      ...(disaster.includes("clock") ? await faultOfNext(world) : []),
    ];
    if (fault) return `${disaster} at call ${nth}: ${fault}`;
    if (struck) continue;
    if (isSold) return undefined;
    if (saysYes) return "no sale is made when nothing goes wrong";
  }
  return `${disaster}: the sale has no end`;
}

/**
 * Two tills sell the same order, each in its own way. The second begins during the first call of the other, then during
 * the second call, and so on. The customer must pay only once.
 */
export function paidOnce(what: string, sell: Deed, sellThere: Deed, due: number): void {
  test(`${what}: it is paid once`, async () => {
    await loadScreens();
    for (let nth = 0, hasBegun = true; hasBegun; nth++) {
      const world = await atWork(new World("Android"));
      const other = await atWork(world.beside());
      const end = onCall(world, nth, (answer) => {
        void sellThere(other);
        return answer();
      });
      void sell(world);
      await serve(world, 2 * MINUTE, true, other);
      await serve(world, 2 * MINUTE, false, other);
      hasBegun = end();
      const { entries } = world.backOffice.data.books;
      const taken = entries.reduce((sum, { state, value }) => sum + (state === "undone" ? 0 : value), 0);
      expect(taken, `${nth}: ${JSON.stringify(entries)}`).toBe(due);
    }
  });
}

/**
 * Does for goods that come back what `allOrNothing` does for sales. `refundFault` says what is wrong with the money
 * that the customer has got back. The operator then tries once more, and the goods must be back, unless he was told to
 * ask the card's provider.
 */
export function backOrNot(
  what: string,
  giveBack: Deed,
  refundFault: (world: World) => string | undefined,
  provider: string,
): void {
  test.each(everyDisaster)(
    `${what}, whenever %s: he has his money once if they are back`,
    async (disaster) => {
      await loadScreens();
      for (let nth = 0, struck = true; struck; nth++) {
        const attempt = await strike(disaster, nth, giveBack, provider);
        const { read, world } = attempt;
        struck = attempt.struck;
        const { books, sales } = world.backOffice.data;
        let fault: string | undefined = refundFault(world) ?? (await unsettled(world))[0];
        if (!fault && !read.some((text) => /interrompid[ao]/.test(text))) {
          void giveBack(world);
          await serve(world, 3 * MINUTE, true);
          fault = refundFault(world) ?? (sales.some(({ returned }) => !returned) ? "no way back" : undefined);
        }
        expect(fault, `call ${nth}: ${fault} ${JSON.stringify(books.entries)}`).toBeUndefined();
      }
    },
  );
}

/** Makes one attempt with a disaster, and starts the app again. The result also has what the operator read. */
async function strike(disaster: Disaster, nth: number, act: Deed, provider = "Quor") {
  const world = new World("Android");
  // Every other sale goes on beyond midnight.
  if (nth % 2) world.clock.sleep(10 * 60 * MINUTE - 10 * SECOND);
  const saysYes = nth % 4 < 2 === (provider === "Quor");
  const thenSaysYes = nth % 8 < 4;
  await atWork(world, provider);
  const end = disasters[disaster](world, nth);
  void act(world);
  const read = await serve(world, 5 * MINUTE, saysYes);
  const struck = end();

  world.restart();
  await openTerminal(world, provider);
  read.push(...(await serve(world, 3 * MINUTE, thenSaysYes)));
  return { read, saysYes, struck, world };
}

/** Whether nobody knows if bills are settled, though their customer has paid. Then he must not pay them again. */
function isInDoubt(read: string[]): boolean {
  return read.some((text) => text.includes("peça a baixa ao suporte"));
}

/** Whether there is a sale, an order with its link, or a settled payment of bills. */
function isMade(world: World): boolean {
  const { billPayments, sales } = world.backOffice.data;
  return ordersOf(world).length > 0 || [...billPayments, ...sales].some(({ state }) => state === "confirmed");
}

/** The orders that were made here and are paid by a link. */
function ordersOf({ backOffice }: World) {
  return backOffice.data.orders.filter(
    ({ nsu, orderPayments, status }) =>
      nsu &&
      status !== "CANCELED" &&
      orderPayments?.some(
        (payment) => payment.paymentCodeMethod === "PAYMENT_LINK" && payment.paymentAuthorizationNSU,
      ),
  );
}

/** Says in words what is wrong in the books. The app may ask again for each of the `lost` answers. */
async function faults(world: World, read: string[], lost: number): Promise<string[]> {
  const { books, sales } = world.backOffice.data;
  // A repeated call is refused, and then the operator tries once more.
  const most = lost ? lost + 2 : 1;
  const wrong = books.entries.flatMap(({ provider, history }) => {
    const times = (what: string) => history.filter((each) => each === what).length;
    return [
      times("confirm") && times("undo") ? `${provider}: confirmed and undone` : [],
      Math.max(times("confirm"), times("undo")) > most ? `${provider}: told ${history}` : [],
    ].flat();
  });
  // An insurance may stay open: without its sale it costs nobody anything.
  const left = books.entries.filter(({ provider, state }) => state === "open" && provider !== "TAVO");
  const states = new Set(books.entries.map(({ state }) => state).filter((state) => state !== "open"));
  if (states.size > 1) wrong.push(`half of the payments: ${books.entries.map(({ state }) => state)}`);
  if (isMade(world) !== states.has("confirmed") && !isInDoubt(read))
    wrong.push(`sale ${isMade(world)}, payments ${[...states]}`);
  const loads = world.backOffice.data.giftCards.flatMap((card) => card.loads);
  if (loads.some(({ state }) => state !== (isMade(world) ? "confirmed" : "undone")))
    wrong.push(`sale ${isMade(world)}, cards loaded ${loads.map(({ state }) => state)}`);
  if (sales.length + ordersOf(world).length > 1) wrong.push("the sale was registered twice");
  if (sales.some(({ state }) => state === "open") && !read.some((text) => /tentar/i.test(text)))
    wrong.push("nobody was asked about the sale");
  const closing = await new StoredRecord<Closing>(world.app, "closing", Boolean).load();
  if (closing?.step !== undefined) wrong.push("the sale is closed again after every start");
  wrong.push(...(await unsettled(world)));
  const notices = read.filter((text) => /interrompid[ao]/.test(text));
  if (left.length > notices.length) wrong.push(`nobody knows of ${left.map(({ provider }) => provider)}`);
  return wrong;
}

/** Payments that the device still has to confirm or undo, long after it could have done so. */
async function unsettled({ app }: World): Promise<string[]> {
  const queue = await new StoredRecord<PaymentQueueEntry[]>(app, "payments", Array.isArray).load();
  return (queue ?? []).map(({ status, type }) => `the queue never ends with ${type}, ${status}`);
}

/** Sells to the next customer. This sale must get its own number, and so stand beside all earlier ones. */
async function faultOfNext(world: World): Promise<string[]> {
  const totals = () => world.backOffice.data.sales.map(({ sale }) => sale.totalValue);
  const all = [...totals(), 7];
  void sellNext(world, product({ unitValue: 7 }));
  await serve(world, 10 * SECOND, true);
  return `${totals()}` === `${all}` ? [] : [`after the next sale there are ${totals()}, not ${all}`];
}

async function faultOfRepetition(world: World, sell: Deed, due: number): Promise<string[]> {
  void sell(world);
  await serve(world, 3 * MINUTE, true);
  const counts = world.backOffice.data.books.entries.filter(({ state }) => state === "confirmed");
  const taken = counts.reduce((sum, { value }) => sum + value, 0);
  return taken === due ? [] : [`${taken} taken for an order of ${due}`];
}
