import { systemClock, within } from "../clock";
import { type AppCode, OutdatedPage } from "../code";
import { fetchWire } from "./fetchWire";

const fetched = new Set<string>();

/**
 * Fetches code from the page's server. A browser never asks again for a script that it once failed to fetch, so another
 * request tests the connection first.
 */
export const remoteCode: AppCode = {
  async fetch(name, load) {
    // The first fetch needs no test: the page itself has just come from this server.
    if (fetched.size && !fetched.has(name)) await reachServer();
    const code = await load().catch(async () => {
      await reachServer();
      // The server lacks the file, or the connection broke half way. Both times only a new page helps.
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
