import type { Next } from "hono";
import type { ContentfulStatusCode } from "hono/utils/http-status";
import type { BackOffice } from "./BackOffice";
import type { BookCall } from "./Books";
import { BASE, type Call, type Routes, refusal } from "./calls";
import { isForm } from "./integrity";
import { layDown } from "./resources/printers";

/** A fault in the next calls of a path. */
export interface Fault {
  path: string;
  times: number;
  status?: ContentfulStatusCode;
  body?: unknown;
  /** In milliseconds. */
  delay?: number;
  /** Breaks the connection instead of answering. With "answer" the call takes effect before that. */
  drop?: boolean | "answer";
  signature?: "wrong";
}

/** A call that the back office received; without a status as long as it has not been answered. */
export interface JournalEntry {
  method: string;
  path: string;
  query: Record<string, string>;
  body: unknown;
  status?: number;
}

/** Thrown when the connection breaks instead of an answer. */
export class ConnectionDropped extends Error {}

/** Lets testers steer the stand-in: settings, faults, the journal of calls, and a fresh start. */
export class Steering {
  private journal: JournalEntry[] = [];
  private faults: Fault[] = [];

  constructor(private readonly office: BackOffice) {}

  reset(): void {
    this.journal = [];
    this.faults = [];
  }

  addTo(routes: Routes): void {
    routes.put("/sandbox/settings", async (call) => {
      const settings = await call.req.json().catch(() => undefined);
      if (!isRecord(settings)) return refusal(call, 400, "Expected {configuration key: value, …}");
      Object.assign(this.office.data.settings, settings);
      return call.json({});
    });
    routes.post("/sandbox/faults", async (call) => {
      const fault = await call.req.json().catch(() => undefined);
      const objection = objectionTo(fault);
      if (objection) return refusal(call, 400, objection);
      this.faults.push({ ...fault, path: shortPath(fault.path), times: fault.times ?? 1 });
      return call.json({});
    });
    routes.get("/sandbox/journal", (call) => call.json(this.journal));
    routes.get("/sandbox/books", (call) => call.json(this.office.data.books.entries));
    // The card reader on the desk writes its payments here, as a real one has them at its network.
    routes.post("/sandbox/books", async (call) => {
      const { provider, id, value, what }: BookCall = await call.req.json();
      return call.json(this.office.data.books.write(what, provider, id, value) ?? null);
    });
    routes.get("/sandbox/papers", (call) => call.json(this.office.data.papers));
    routes.post("/sandbox/papers", async (call) => {
      layDown(this.office, await call.req.json());
      return call.json({});
    });
    routes.delete("/sandbox", (call) => {
      this.office.reset();
      return call.json({});
    });
  }

  record = async (call: Call, next: Next): Promise<void> => {
    const { method, path } = call.req;
    const body = contentOf(call.req.raw, await call.req.text());
    call.set("body", body);
    const entry: JournalEntry = { method, path, query: call.req.query(), body };
    this.journal.push(entry);
    await next();
    entry.status = call.res.status;
  };

  disturb = async (call: Call, next: Next): Promise<Response | undefined> => {
    const path = shortPath(call.req.path);
    const fault = this.faults.find((each) => each.path === path && each.times > 0);
    if (!fault) return void (await next());

    fault.times--;
    if (fault.delay) await new Promise<void>((go) => this.office.clock.after(fault.delay ?? 0, go));
    if (fault.drop === "answer") await next();
    if (fault.drop) throw new ConnectionDropped("Connection dropped on request");
    if (fault.status) {
      if (fault.body === undefined) return call.body(null, fault.status);
      if (typeof fault.body === "string") return call.text(fault.body, fault.status);
      return call.json(fault.body, fault.status);
    }
    call.set("forged", fault.signature === "wrong");
    return void (await next());
  };
}

/** The path without the beginning that all addresses of the back office share. */
function shortPath(path: string): string {
  return path.replace(BASE, "").replace(/\/$/, "");
}

function objectionTo(fault: unknown): string | undefined {
  if (!isRecord(fault) || typeof fault.path !== "string") return "Expected {path, …}";
  const { times = 1, status, delay, drop, signature } = fault;
  if (!isWhole(times, 1)) return "times: a whole number from 1";
  if (status !== undefined && !isWhole(status, 200, 599)) return "status: an HTTP status from 200 to 599";
  if (delay !== undefined && !isWhole(delay, 0)) return "delay: milliseconds";
  if (signature !== undefined && signature !== "wrong") return 'signature: "wrong"';
  if (drop !== undefined && drop !== true && drop !== "answer") return 'drop: true or "answer"';
  if (!status && !delay && !drop && !signature) return "Expected one of status, delay, drop, signature";
  return undefined;
}

function isWhole(value: unknown, minimum: number, maximum = Number.POSITIVE_INFINITY): boolean {
  return Number.isInteger(value) && (value as number) >= minimum && (value as number) <= maximum;
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/** The content of a form or of JSON as a record. Any other text stays text. */
function contentOf(request: Request, text: string): unknown {
  if (!text) return null;
  if (isForm(request)) return Object.fromEntries(new URLSearchParams(text));
  try {
    return JSON.parse(text);
  } catch {
    return text;
  }
}
