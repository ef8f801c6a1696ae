import { systemClock, within } from "../clock";
import { type AppCode, OutdatedPage } from "../code";
import { fetchWire } from "./fetchWire";

const fetched = new Set<string>();

/**
 * Code that a page still has to get from its server. A browser never asks again for a script that it once failed to
 * fetch: so the line is tried with something else first.
 */
export const remoteCode: AppCode = {
  async fetch(name, load) {
    // The page itself came from there a moment before its first screen.
    if (fetched.size && !fetched.has(name)) await reachServer();
    const code = await load().catch(async () => {
      await reachServer();
      // Or the line broke half way: then, too, only a new page helps.
      throw new OutdatedPage();
    });
    fetched.add(name);
    return code;
  },
};

async function reachServer(): Promise<void> {
  const url = `${location.pathname}?${systemClock.now().getTime()}`;
  const answer = await within(systemClock, 10_000, fetchWire.send({ method: "HEAD", url, headers: {} }));
  if (answer?.kind !== "answer") throw new Error("Erro de comunicação com o Servidor.");
}
