import type { App } from "../src/app";
import type { BackOffice } from "./backOffice/BackOffice";
import type { Fault, JournalEntry } from "./backOffice/Steering";
import { settled } from "./devices/handClock";

interface World {
  backOffice: BackOffice;
}

/** Makes something go wrong with the next call of a path. */
export async function disturb(world: World, fault: Omit<Fault, "times"> & { times?: number }): Promise<void> {
  const answer = await steer(world, "faults", { method: "POST", body: JSON.stringify(fault) });
  if (!answer.ok) throw new Error(await answer.text());
}

/** The calls of a path that the back office has received so far, with their answers. */
export async function callsTo(world: World, path: string): Promise<JournalEntry[]> {
  await settled();
  const journal: JournalEntry[] = await (await steer(world, "journal")).json();
  return journal.filter((call) => call.path.endsWith(path));
}

/** Removes all orders and their links, for a test that needs only its own. */
export function forgetOrders({ backOffice: { data } }: World): void {
  data.orders.length = 0;
  data.phone.payments.length = 0;
}

function steer({ backOffice }: World, path: string, request?: RequestInit): Promise<Response> {
  return backOffice.fetch(new Request(`http://retaguarda/sandbox/${path}`, request));
}

/** Makes the code of this controller's screen fail to load, as in a browser without a connection. */
export function withoutCodeOf({ app }: { app: App }, controller: string): void {
  const { fetch } = app.platform.code;
  app.platform.code = {
    fetch: (name, load) =>
      name.startsWith(controller) ? Promise.reject(new Error("Offline")) : fetch(name, load),
  };
}
