import type { App } from "../src/app";
import type { CardDialogue } from "../src/eft/CardDialogue";
import type { LoginCtrl } from "../src/shell/LoginCtrl";
import { answerKey } from "./backOffice/integrity";
import { configureTerminal } from "./configure";
import { settled } from "./devices/handClock";
import { World } from "./world";

const SECOND = 1000;
const MINUTE = 60 * SECOND;

type Answer = () => Promise<Response>;

/** What can go wrong with the call that leaves the app as the nth. The result ends it, and tells whether it came to that. */
export const disasters = {
  "the app dies": ({ life }: World, nth: number) => {
    life.stepsLeft = nth;
    return () => life.over;
  },
  "an answer is lost": (world: World, nth: number) => onCall(world, nth, 1, lose),
  "nobody answers": (world: World, nth: number) => onCall(world, nth, 1, () => new Promise(() => {})),
  "every answer is lost from then on": (world: World, nth: number) => onCall(world, nth, 5, lose),
  "an answer says nothing": (world: World, nth: number) => onCall(world, nth, 1, empty),
  "a call is refused": (world: World, nth: number) => onCall(world, nth, 1, refuse),
  "it is refused, and then the app dies": (world: World, nth: number) => {
    const { backOffice, life } = world;
    const fetch = backOffice.fetch.bind(backOffice);
    backOffice.fetch = (request) => {
      if (
        !/\/(salesintegration\/auth|returns\/return|billing-payment\/(integrate|confirm))$/.test(request.url)
      )
        return fetch(request);
      backOffice.fetch = fetch;
      life.stepsLeft = nth;
      return refuse();
    };
    return () => life.over;
  },
  "the session ends": (world: World, nth: number) =>
    onCall(world, nth, 1, (answer) => {
      world.app.events.emit("IdleTimeout");
      return answer();
    }),
};

type Disaster = keyof typeof disasters;
export const everyDisaster = Object.keys(disasters) as Disaster[];

/**
 * Sells again and again, with this disaster at the first call, at the second, and so on until it strikes none. Gives
 * the first fault that is found in the books then; nothing when every sale was made with all its payments, or none. For a
 * sale that can be found again, `due` is what it costs: it is then tried once more, and must be paid exactly once.
 */
export async function firstFault(
  disaster: Disaster,
  sell: (world: World) => unknown,
  provider = "Quor",
  due?: number,
): Promise<string | undefined> {
  for (let nth = 0; nth < 300; nth++) {
    const { read, saysYes, struck, world } = await strike(disaster, nth, sell, provider);
    const lost = disaster === "every answer is lost from then on" ? 5 : 1;
    const [fault] = faults(world, read, struck ? lost : 0);
    if (fault) return `${disaster} at call ${nth}: ${fault}`;
    const isSold = isMade(world);
    if (due !== undefined) {
      void sell(world);
      await serve(world, 3 * MINUTE, true);
      const counts = world.backOffice.data.books.entries.filter(({ state }) => state === "confirmed");
      const taken = counts.reduce((sum, { value }) => sum + value, 0);
      if (taken !== due) return `${disaster} at call ${nth}: ${taken} taken for an order of ${due}`;
    }
    if (struck) continue;
    if (isSold) return undefined;
    if (saysYes) return "no sale is made when nothing goes wrong";
  }
  return `${disaster}: the sale has no end`;
}

/**
 * The same for goods that come back: `refundFault` tells what is wrong with the money that the customer has by then. The
 * operator then tries once more, and the goods are back; unless he was told that a card's provider has to be asked.
 */
export async function firstReturnFault(
  disaster: Disaster,
  giveBack: (world: World) => unknown,
  refundFault: (world: World) => string | undefined,
  provider = "Quor",
): Promise<string | undefined> {
  for (let nth = 0; nth < 300; nth++) {
    const { read, struck, world } = await strike(disaster, nth, giveBack, provider);
    const { books, sales } = world.backOffice.data;
    let fault = refundFault(world);
    if (!fault && !read.some((text) => text.includes("foi interrompida"))) {
      void giveBack(world);
      await serve(world, 3 * MINUTE, true);
      fault = refundFault(world) ?? (sales.some(({ returned }) => !returned) ? "no way back" : undefined);
    }
    if (fault) return `${disaster} at call ${nth}: ${fault} ${JSON.stringify(books.entries)}`;
    if (!struck) return undefined;
  }
  return `${disaster}: the return has no end`;
}

/** One attempt with a disaster, and what follows when the app starts again. Gives also what the operator read. */
async function strike(disaster: Disaster, nth: number, act: (world: World) => unknown, provider: string) {
  const world = new World("Android");
  // Every other sale goes on beyond midnight.
  if (nth % 2) world.clock.sleep(10 * 60 * MINUTE - 10 * SECOND);
  const saysYes = nth % 4 < 2 === (provider === "Quor");
  const thenSaysYes = nth % 8 < 4;
  await openTerminal(provider, world);
  // The first time the code of the screens has to be loaded.
  while (world.app.screens.current?.state.name === "login") await world.clock.advance(SECOND);
  await world.clock.advance(5 * SECOND);
  const end = disasters[disaster](world, nth);
  void act(world);
  const read = await serve(world, 5 * MINUTE, saysYes);
  const struck = end();

  world.restart();
  await openTerminal(provider, world);
  read.push(...(await serve(world, 3 * MINUTE, thenSaysYes)));
  return { read, saysYes, struck, world };
}

async function openTerminal(provider: string, { app }: World): Promise<void> {
  void app.startUp.run();
  while (!app.paymentProcessor.isInitialized()) await settled();
  if (!app.configService.isConfigurationLoaded()) await configureTerminal(app, "http://retaguarda:8080");
  app.configService.config.tefserver.provider = provider;
  signIn(app);
}

function signIn({ screens }: App): void {
  const login = screens.current?.ctrl as LoginCtrl;
  Object.assign(login.user, { username: "operador", password: "1234" });
  void login.login();
}

/**
 * Time passes, with an operator who reads everything and answers all questions alike, and a customer who types his
 * password. Gives what the operator read.
 */
async function serve({ app, clock, life }: World, time: number, saysYes: boolean): Promise<string[]> {
  const read: string[] = [];
  for (let passed = 0; passed < time; passed += 5 * SECOND) {
    if (life.over) {
      clock.sleep(time - passed);
      break;
    }
    await clock.advance(5 * SECOND);
    const { dialogue } = (app.screens.current?.ctrl ?? {}) as { dialogue?: CardDialogue };
    dialogue?.question?.answer("1234");
    const popup = app.popups.layers.findLast((layer) => layer.kind === "popup");
    if (!popup) {
      if (app.screens.current?.state.name === "login") signIn(app);
      continue;
    }
    const { buttons, message } = popup.request;
    read.push(`${message}`);
    const button = buttons.find(({ cancel }) => !cancel === saysYes) ?? buttons[0];
    if (button) app.popups.tap(popup, button);
  }
  return read;
}

/** As a sale, as an order that has its link, or as bills that are settled. */
function isMade({ backOffice }: World): boolean {
  const { billPayments, orders, sales } = backOffice.data;
  const isOrdered = orders.some(
    ({ nsu, orderPayments, status }) =>
      nsu &&
      status !== "CANCELED" &&
      orderPayments?.some(
        (payment) => payment.paymentCodeMethod === "PAYMENT_LINK" && payment.paymentAuthorizationNSU,
      ),
  );
  return isOrdered || [...billPayments, ...sales].some(({ state }) => state === "confirmed");
}

/** What is wrong in the books, in words. `lost` answers may have been asked for again. */
function faults(world: World, read: string[], lost: number): string[] {
  const { books, sales } = world.backOffice.data;
  const wrong = books.entries.flatMap(({ provider, history }) => {
    const times = (what: string) => history.filter((each) => each === what).length;
    return [
      times("confirm") && times("undo") ? `${provider}: confirmed and undone` : [],
      times("confirm") > 1 + lost || times("undo") > 1 + lost ? `${provider}: told twice (${history})` : [],
    ].flat();
  });
  // Without its sale an insurance costs nobody anything.
  const left = books.entries.filter(({ provider, state }) => state === "open" && provider !== "TAVO");
  const states = new Set(books.entries.map(({ state }) => state).filter((state) => state !== "open"));
  if (states.size > 1) wrong.push(`half of the payments: ${books.entries.map(({ state }) => state)}`);
  if (isMade(world) !== states.has("confirmed")) wrong.push(`sale ${isMade(world)}, payments ${[...states]}`);
  const loads = world.backOffice.data.giftCards.flatMap((card) => card.loads);
  if (loads.some(({ state }) => state !== (isMade(world) ? "confirmed" : "undone")))
    wrong.push(`sale ${isMade(world)}, cards loaded ${loads.map(({ state }) => state)}`);
  if (sales.length > 1) wrong.push("the sale was registered twice");
  if (sales.some(({ state }) => state === "open") && !read.some((text) => /tentar/i.test(text)))
    wrong.push("nobody was asked about the sale");
  if ([...world.files.files.keys()].some((name) => name.endsWith("/closing.dat")))
    wrong.push("the sale is closed again after every start");
  const notices = read.filter((text) => text.includes("foi interrompida"));
  if (left.length > notices.length) wrong.push(`nobody knows of ${left.map(({ provider }) => provider)}`);
  return wrong;
}

const refuse = async () => new Response(null, { status: 500 });

async function empty(answer: Answer): Promise<Response> {
  await answer();
  return Response.json({}, { headers: { "Message-Key": answerKey("{}") } });
}

async function lose(answer: Answer): Promise<never> {
  await answer();
  throw new TypeError("Failed to fetch");
}

function onCall(
  { backOffice }: World,
  nth: number,
  times: number,
  disturb: (answer: Answer) => Promise<Response>,
): () => boolean {
  const fetch = backOffice.fetch.bind(backOffice);
  let calls = 0;
  backOffice.fetch = (request) => {
    if (request.url.includes("/sandbox/")) return fetch(request);
    const isHit = calls >= nth && calls < nth + times;
    calls++;
    return isHit ? disturb(() => fetch(request)) : fetch(request);
  };
  return () => {
    backOffice.fetch = fetch;
    return calls > nth;
  };
}
