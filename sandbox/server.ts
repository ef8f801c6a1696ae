import type { Server } from "node:http";
import type { AddressInfo } from "node:net";
import { type HttpBindings, serve } from "@hono/node-server";
import { serveStatic } from "@hono/node-server/serve-static";
import { RESPONSE_ALREADY_SENT } from "@hono/node-server/utils/response";
import { type Context, Hono } from "hono";
import type { Clock } from "../src/platform/clock";
import { BackOffice } from "./backOffice/BackOffice";
import { BASE } from "./backOffice/calls";
import { ConnectionDropped } from "./backOffice/Steering";

export interface Running {
  address: string;
  backOffice: BackOffice;
  stop(): Promise<void>;
}

/** The folder into which `vite build --mode trial` puts the app and the pages for trying it. */
const root = "node_modules/.trial";

/** Serves the built app and its own back office at one address. Port 0 takes any free one. */
export async function start(port = 0, settings?: Record<string, unknown>, clock?: Clock): Promise<Running> {
  const backOffice = new BackOffice(clock, settings);
  const site = new Hono<{ Bindings: HttpBindings }>();
  for (const path of [`${BASE}/*`, "/sandbox", "/sandbox/*"])
    site.all(path, (call) => answerOrDrop(backOffice, call));
  site.get("/", serveStatic({ path: `${root}/sandbox.html` }));
  site.get("*", serveStatic({ root }));

  const server = serve({ fetch: site.fetch, port }) as Server;
  // When a connection breaks that was used before, browsers repeat the call by themselves. So each call gets a new
  // connection.
  server.maxRequestsPerSocket = 1;
  await new Promise((resolve, reject) => server.once("listening", resolve).once("error", reject));
  return {
    address: `http://localhost:${(server.address() as AddressInfo).port}`,
    backOffice,
    async stop() {
      const closed = new Promise((resolve) => server.close(resolve));
      server.closeAllConnections();
      await closed;
    },
  };
}

async function answerOrDrop(backOffice: BackOffice, call: Context<{ Bindings: HttpBindings }>) {
  try {
    return await backOffice.fetch(call.req.raw);
  } catch (error) {
    if (!(error instanceof ConnectionDropped)) throw error;
    call.env.incoming.socket.destroy();
    return RESPONSE_ALREADY_SENT;
  }
}
