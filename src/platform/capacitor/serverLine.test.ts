import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { asked } from "../../../sandbox/devices/shellInNode";
import { World } from "../../../sandbox/world";

declare const Capacitor: {
  isPluginAvailable(name: string): boolean;
  nativePromise(plugin: string, operation: string, options?: unknown): Promise<unknown>;
};

const request = { method: "POST", url: "http://retaguarda/quor-webservices", headers: {}, body: "{}" };

async function wire() {
  const { wireOfDevice } = await import("./serverLine");
  return wireOfDevice();
}

afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

test("a server's answer comes over the shell as it was sent", async () => {
  const answer = await (await wire()).send(request);
  expect(answer).toMatchObject({ status: 200, headers: { "message-key": "AB" }, body: '{"total":10.00}' });
  expect(asked.send).toMatchObject({ ...request, pinned: false });
  const file = await (await wire()).send({ ...request, responseType: "blob" });
  expect(file.kind === "answer" && file.body).toBeInstanceOf(Blob);
});

test("the shell ends a request that the page has given up", async () => {
  const line = await wire();
  await line.send(request);
  const other = asked.send as { id: number };
  const page = new AbortController();
  const answer = line.send(request, page.signal);
  page.abort();
  expect(await answer).toEqual({ kind: "abort" });
  await expect.poll(() => asked.abort).toBeDefined();
  expect(asked.send).toMatchObject(asked.abort as object);
  expect(asked.abort).not.toEqual({ id: other.id });
});

test("the app's own files come over the page: the shell's client knows no servers but those with an address", async () => {
  const page = vi.spyOn(globalThis, "fetch").mockResolvedValue(new Response("PEM"));
  const url = "certificates/mozilla.pem";
  expect(await (await wire()).send({ ...request, method: "GET", url })).toMatchObject({ body: "PEM" });
  expect(page).toHaveBeenCalledOnce();
});

describe("with pinned certificates", () => {
  beforeEach(() => {
    vi.stubEnv("VITE_SSLP", "true");
  });

  test("only the back office has to have one of them", async () => {
    const line = await wire();
    await line.send(request);
    expect(asked.send).toMatchObject({ pinned: true });
    await line.send({ ...request, url: "https://logs/_bulk" });
    expect(asked.send).toMatchObject({ pinned: false });
  });

  test("a shell without a client of its own reaches no back office", async () => {
    vi.spyOn(Capacitor, "isPluginAvailable").mockReturnValue(false);
    const page = vi.spyOn(globalThis, "fetch");
    expect(await (await wire()).send(request)).toEqual({ kind: "error" });
    expect(page).not.toHaveBeenCalled();
  });

  test.each([
    [undefined, "Erro de comunicação com o Servidor.", 5],
    ["-4", "Limite do tempo de espera excedido.", 1],
  ])("the shell's failure %s reaches the operator: %s", async (code, message, attempts) => {
    const line = await wire();
    const { app } = new World();
    const log: unknown[] = [];
    app.logService.add({ log: (_level, message) => log.push(message) });
    app.configService.config.quorwebservices.host = "retaguarda";
    app.platform.http = line;
    const shell = vi.spyOn(Capacitor, "nativePromise").mockRejectedValue({ code });
    await expect(app.httpService.post("/v1/x", {})).rejects.toMatchObject({ status: -1, data: { message } });
    expect(shell).toHaveBeenCalledTimes(attempts);
    expect(log[0]).toBe("Executing SSL pinning call...");
  });
});
