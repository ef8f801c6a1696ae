import { readFile } from "node:fs/promises";
import type { Page } from "@playwright/test";
import { pluginHeaders, shell } from "../sandbox/devices/androidShell";
import { type Devices, simulatedDevices } from "../sandbox/devices/simulatedDevices";
import type { Running } from "../sandbox/server";
import type { Fetch } from "../src/platform/browser/fetchWire";
import { systemClock } from "../src/platform/clock";
import type { TefOperation } from "../src/platform/tef";
import { books, button, enter, expect, fillCart, test } from "./fixtures";

// Both are put into the page by `openShell`.
declare const Capacitor: { fromNative(answer: object): void };
declare const callShell: (message: string) => void;

const BRIDGE = "node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js";

/** A call of a plugin, as the bridge sends it. */
interface Call {
  callbackId: string;
  pluginId: string;
  methodName: string;
  // biome-ignore lint/suspicious/noExplicitAny: each operation has its own
  options: any;
}

/** The operations of a plugin. One that is marked "callback" in `shell` answers by `tell`, as often as it likes. */
type Plugin = Record<string, (options: Call["options"], tell: Tell) => unknown>;
type Tell = (data: unknown, error?: object) => void;

/** Opens the shop's page in the shell of a new Android device, over the shell's own bridge. */
async function openShell(page: Page, { backOffice }: Running, model: string): Promise<Devices> {
  const fetch: Fetch = async (url, request) => backOffice.fetch(new Request(url, request));
  const devices = simulatedDevices("Android", systemClock, fetch);
  const plugins = pluginsOf(devices, fetch, model);

  await page.exposeFunction("callShell", async (message: string) => {
    const { callbackId, pluginId, methodName, options }: Call = JSON.parse(message);
    const fixed = shell[pluginId]?.[methodName];
    const save = fixed === "callback";
    const tell = (data: unknown, error?: object) =>
      page.evaluate((answer) => Capacitor.fromNative(answer), {
        callbackId,
        pluginId,
        methodName,
        success: !error,
        data,
        error,
        save,
      });
    try {
      const answer = await plugins[pluginId]?.[methodName]?.(options, tell);
      if (!save) await tell(answer ?? fixed);
    } catch (failure) {
      await tell(null, { message: (failure as Error).message });
    }
  });
  await page.addInitScript((PluginHeaders) => {
    Object.assign(window, {
      CapacitorCustomPlatform: { name: "android" },
      Capacitor: { Plugins: {}, PluginHeaders },
      androidBridge: { postMessage: (message: string) => callShell(message) },
    });
  }, pluginHeaders);
  await page.addInitScript(await readFile(BRIDGE, "utf8"));
  await page.goto("/index.html");
  // Until the app runs, the shell's splash screen covers the page.
  await expect(page.locator("body.opening")).toHaveCount(0);
  return devices;
}

/** The plugins that do more than to give the fixed answers of `shell`. */
function pluginsOf({ lio, printer, tef }: Devices, fetch: Fetch, model: string): Record<string, Plugin> {
  const card =
    (operation: TefOperation): Plugin[string] =>
    ({ parameters }, tell) =>
      operation(tell, (data) => tell(null, { message: data.MensagemErro, data }), parameters);
  return {
    Device: {
      getInfo: () => ({ platform: "android", model, osVersion: "10" }),
      getBatteryInfo: () => ({ batteryLevel: 0.8, isCharging: false }),
    },
    Lio: lio as object as Plugin,
    QuorPrint: {
      listPrinters: async () => ({ printers: await printer.listPrinters() }),
      print: (job) => printer.print(job),
    },
    ServerLine: {
      async send({ url, ...request }) {
        const answer = await fetch(url, request);
        const body = Buffer.from(await answer.arrayBuffer()).toString("base64");
        return { status: answer.status, headers: Object.fromEntries(answer.headers), body };
      },
    },
    ZemtaMobile: {
      executeTransaction: card(tef.executeTransaction),
      confirmTransaction: card(tef.confirmTransaction),
      sendCallbackResponse: (response) => tef.sendCallbackResponse(response),
    },
  };
}

/** Configures the new terminal, and sells a shirt. */
async function payByCard(page: Page): Promise<void> {
  await button(page, "Configurações").tap();
  await page.getByLabel("IP / Hostname").fill("retaguarda");
  await page.getByLabel("Porta (HTTPS)").fill("443");
  await button(page, "Editar número da loja").tap();
  await button(page, "OK").tap();
  await page.getByRole("textbox", { name: "Número da loja" }).fill("0012");
  await button(page, "Salvar").tap();
  await button(page, "Carregar configurações").tap();
  await button(page, "OK").tap();
  await button(page, "Fechar").tap();
  await enter(page);
  await fillCart(page, "1001");
  await button(page, "Pagar").tap();
  await button(page, "Débito").tap();
  await expect(button(page, "Nova venda")).toBeEnabled();
}

test("a handheld takes a card and prints the receipt", async ({ page, world }) => {
  const { printer } = await openShell(page, world, "Handheld");
  await payByCard(page);
  await expect.poll(() => books(page)).toEqual(["card 49.9 confirmed"]);
  await button(page, "Imprimir").tap();
  await button(page, "Impressora do aparelho - Interna").tap();
  await expect.poll(() => printer.papers).toMatchObject([{ paperType: "THERMAL_42COLS" }]);
});

test("a LIO terminal takes a card by itself", async ({ page, world }) => {
  const { lio } = await openShell(page, world, "Cielo_LIO");
  await payByCard(page);
  await expect.poll(() => books(page)).toEqual(["card 49.9 confirmed"]);
  expect(lio.orders).toMatchObject([{ state: "confirmed" }]);
});
