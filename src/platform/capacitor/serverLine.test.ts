import { afterEach, describe, expect, test, vi } from "vitest";
import { asked } from "../../../sandbox/devices/shellInNode";
import { World } from "../../../sandbox/world";
import { fetchWire } from "../browser/fetchWire";

declare const Capacitor: {
  isPluginAvailable(name: string): boolean;
  nativePromise(plugin: string, operation: string, options?: unknown): Promise<unknown>;
};

const request = { method: "POST", url: "http://retaguarda/quor-webservices", headers: {}, body: "{}" };
const quiet = { debug() {}, info() {}, warn() {}, error() {} };

async function wire() {
  const { wireOfDevice } = await import("./serverLine");
  return wireOfDevice(quiet);
}

afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
});

test("a server's answer comes over the shell as it was sent", async () => {
  const answer = await (await wire()).send(request);
  expect(answer).toMatchObject({ status: 200, headers: { "message-key": "AB" }, body: '{"total":10.00}' });
  expect(asked.send).toEqual(request);
  const file = await (await wire()).send({ ...request, responseType: "blob" });
  expect(file.kind === "answer" && file.body).toBeInstanceOf(Blob);
});

describe("with pinned certificates", () => {
  async function pinned() {
    vi.stubEnv("VITE_SSLP", "true");
    const page = vi.spyOn(globalThis, "fetch").mockImplementation(async () => new Response("by the page"));
    return { page, line: await wire() };
  }

  test("the back office is asked over the shell alone, and others over the page", async () => {
    const { page, line } = await pinned();
    expect(asked.setServerTrustMode).toEqual({ mode: "pinned" });
    expect(await line.send(request)).toMatchObject({ body: '{"total":10.00}' });
    expect(page).not.toHaveBeenCalled();
    expect(await line.send({ ...request, url: "https://logs/_bulk" })).toMatchObject({ body: "by the page" });
  });

  test.each([
    ["has no client", () => vi.spyOn(Capacitor, "isPluginAvailable").mockReturnValue(false)],
    ["can't pin", () => vi.spyOn(Capacitor, "nativePromise").mockRejectedValueOnce(new Error())],
  ])("a shell that %s reaches no back office", async (_what, spoil) => {
    spoil();
    const { page, line } = await pinned();
    expect(await line.send(request)).toEqual({ kind: "error" });
    expect(await fetchWire.send(request)).toEqual({ kind: "error" });
    expect(page).not.toHaveBeenCalled();
  });

  test.each([
    ["-1", "Erro de comunicação com o Servidor.", 5],
    ["-2", "Erro de comunicação com o Servidor.", 5],
    ["-3", "Erro de comunicação com o Servidor.", 5],
    ["-4", "Limite do tempo de espera excedido.", 1],
  ])("the shell's failure %s reaches the operator: %s", async (code, message, attempts) => {
    const { line } = await pinned();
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
