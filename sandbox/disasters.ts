import { answerKey } from "./backOffice/integrity";
import type { World } from "./world";

const HOUR = 60 * 60 * 1000;

type Answer = () => Promise<Response>;

/**
 * Things that can go wrong with the nth call of the app. Each returns a function that ends the disaster, and tells
 * whether it has struck.
 */
export const disasters = {
  "the app dies": ({ life }: World, nth: number) => {
    life.stepsLeft = nth;
    return () => life.over;
  },
  "an answer is lost": (world: World, nth: number) => onCall(world, nth, lose),
  "nobody answers": (world: World, nth: number) => onCall(world, nth, () => new Promise(() => {})),
  "every answer is lost from then on": (world: World, nth: number) => onCall(world, nth, lose, 5),
  "no call arrives for a while": (world: World, nth: number) =>
    onCall(world, nth, () => Promise.reject(new TypeError("Failed to fetch")), 40),
  "an answer says nothing": (world: World, nth: number) => onCall(world, nth, empty),
  "a call is refused": (world: World, nth: number) => onCall(world, nth, refuse),
  "it is done, and answered with 500": (world: World, nth: number) =>
    onCall(world, nth, async (answer) => {
      await answer();
      return refuse();
    }),
  "it is refused, and then the app dies": ({ backOffice, life }: World, nth: number) => {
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
    return () => {
      backOffice.fetch = fetch;
      return life.over;
    };
  },
  "the session ends": (world: World, nth: number) =>
    onCall(world, nth, (answer) => {
      world.app.events.emit("IdleTimeout");
      return answer();
    }),
  /** The refusal comes so late that the operator has signed in again. */
  "the session ends, and then the call is refused": (world: World, nth: number) =>
    onCall(world, nth, async () => {
      world.app.events.emit("IdleTimeout");
      await new Promise<void>((goOn) => world.clock.after(25_000, goOn));
      return new Response(null, { status: 401 });
    }),
  /** Every write fails from the nth on. */
  "the device has no room": ({ files }: World, nth: number) => {
    const write = files.write.bind(files);
    let writes = 0;
    files.write = (path, content) =>
      writes++ < nth ? write(path, content) : Promise.reject(new Error("No room"));
    return () => {
      files.write = write;
      return writes > nth;
    };
  },
  "the device's clock leaves the day, and comes back": (world: World, nth: number) => {
    const end = onCall(world, nth, (answer) => {
      world.clockError = 12 * HOUR;
      return answer();
    });
    return () => {
      world.clockError = 0;
      return end();
    };
  },
};

export type Disaster = keyof typeof disasters;
export const everyDisaster = Object.keys(disasters) as Disaster[];

/**
 * Answers so many calls differently, from the nth on. The returned function ends this, and tells whether a call was
 * hit.
 */
export function onCall(
  { backOffice }: World,
  nth: number,
  disturb: (answer: Answer) => Promise<Response>,
  times = 1,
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

const refuse = async () => new Response(null, { status: 500 });

/** A refusal stays one: nothing was done, and an empty answer would say that it was. */
async function empty(answer: Answer): Promise<Response> {
  const given = await answer();
  if (!given.ok) return given;
  return Response.json({}, { headers: { "Message-Key": answerKey("{}") } });
}

async function lose(answer: Answer): Promise<never> {
  await answer();
  throw new TypeError("Failed to fetch");
}
