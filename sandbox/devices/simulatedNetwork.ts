import { type Fetch, wireOver } from "../../src/platform/browser/fetchWire";
import type { Clock } from "../../src/platform/clock";
import type { HttpWire } from "../../src/platform/http";

/** The delay of each call on a slow line. */
const SLOW_MS = 4000;

/** The connection to all servers: `network.line = "off"` breaks it. */
export class SimulatedNetwork implements HttpWire {
  readonly keeps = ["line"];
  line: "on" | "slow" | "off" = "on";
  readonly send: HttpWire["send"];

  constructor(clock: Clock, fetch: Fetch) {
    this.send = wireOver(async (url, request) => {
      if (this.line === "slow") await new Promise<void>((go) => clock.after(SLOW_MS, go));
      this.mustHold();
      const answer = await fetch(url, request);
      // When the line is pulled during a call, only the answer is lost.
      this.mustHold();
      return answer;
    }).send;
  }

  private mustHold(): void {
    if (this.line === "off") throw new Error("No connection");
  }
}
