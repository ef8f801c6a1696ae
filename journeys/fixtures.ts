import { test as base, expect, type Page } from "@playwright/test";
import type { BookEntry } from "../sandbox/backOffice/Books";
import { type Running, start } from "../sandbox/server";
import { systemClock } from "../src/platform/clock";

const TODAY = new Date("2027-03-10T14:00:00-03:00");
const started = Date.now();
/** The back office has the same date as the page. */
const clock = { ...systemClock, now: () => new Date(TODAY.getTime() + Date.now() - started) };

/**
 * Each worker has its own stand-in back office, which is reset before each test. The page's clock runs by itself;
 * `page.clock.runFor(…)` moves it forward.
 */
export const test = base.extend<{ world: Running }, { server: Running }>({
  server: [
    // biome-ignore lint/correctness/noEmptyPattern: Playwright reads the names of the fixtures from here
    async ({}, use) => {
      const server = await start(0, undefined, clock);
      await use(server);
      await server.stop();
    },
    { scope: "worker" },
  ],
  world: async ({ server }, use) => {
    server.backOffice.reset();
    await use(server);
  },
  baseURL: async ({ world }, use) => use(world.address),
  page: async ({ page }, use) => {
    await page.clock.install({ time: TODAY });
    await use(page);
  },
});

export { expect };

/** Where the app runs: the page itself, or its frame on the desk. */
type Place = Pick<Page, "getByLabel" | "getByRole" | "getByText">;

export const button = (place: Place, name: string) => place.getByRole("button", { name, exact: true });

/** Opens a terminal, by default the configured one, and signs in. */
export async function signIn(page: Page, username = "operador", terminal = "/"): Promise<void> {
  await page.goto(terminal);
  await enter(page, username);
}

export async function enter(app: Place, username = "operador"): Promise<void> {
  await app.getByLabel("Usuário").fill(username);
  await app.getByLabel("Senha").fill("1234");
  await app.getByRole("button", { name: "Entrar" }).click();
}

/** Signs in, and opens the screen that finds products by typing. */
export async function openSearch(page: Page): Promise<void> {
  await signIn(page);
  await page.getByRole("button", { name: "Informar Manualmente" }).tap();
}

/** Holds a code before the camera. */
export async function read(page: Page, code: string): Promise<void> {
  await page.getByLabel("O que o aparelho lê").fill(code);
  await page.getByRole("button", { name: "Ler", exact: true }).tap();
}

/** Drags a finger sideways at this height. It rests before it lifts: after a quick throw the next tap doesn't count. */
export async function drag(page: Page, y: number, from: number, to: number): Promise<void> {
  const session = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...touchPoints: { x: number; y: number }[]) =>
    session.send("Input.dispatchTouchEvent", { type, touchPoints });
  await touch("touchStart", { x: from, y });
  for (const part of [0.1, 0.4, 0.7, 1]) await touch("touchMove", { x: from + part * (to - from), y: y + 5 });
  await new Promise((rested) => setTimeout(rested, 200));
  await touch("touchEnd");
}

/** Signs in, finds these products by their codes, and opens the cart. */
export async function openCart(page: Page, ...codes: string[]): Promise<void> {
  await signIn(page);
  await fillCart(page, ...codes);
}

export async function fillCart(app: Place, ...codes: string[]): Promise<void> {
  await app.getByRole("button", { name: "Informar Manualmente" }).click();
  for (const code of codes) {
    await app.getByLabel("Código").fill(code);
    await app.getByLabel("Código").press("Enter");
    await app.getByRole("button", { name: "Adicionar ao carrinho" }).tap();
  }
  await app.getByRole("button", { name: "Carrinho", exact: true }).tap();
}

/** Identifies the customer, from the cart and back to it. Expects popups with the texts `told`, and closes them. */
export async function identify(app: Place, document = "52998224725", ...told: string[]): Promise<void> {
  const tap = (name: string) => button(app, name).tap();
  await tap("Identificar cliente");
  await tap("CPF");
  await app.getByLabel("CPF").fill(document);
  await app.getByLabel("CPF").press("Enter");
  await tap("Selecionar");
  for (const text of told) {
    await expect(app.getByText(text)).toBeVisible();
    await tap("OK");
  }
  await tap("Carrinho");
}

export async function openOrders(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Menu", exact: true }).tap();
  await page.getByRole("button", { name: "Consultar Pedidos" }).tap();
}

/** Finds the order by its number, and says yes to taking it into the sale. */
export async function retrieve(page: Page, number: string): Promise<void> {
  await page.getByLabel("Número do Pedido", { exact: true }).fill(number);
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: /Resgatar pedido|Separar/ }).tap();
  await page.getByRole("button", { name: "OK", exact: true }).tap();
}

/** The bar with the sale's total, below every screen. */
export const total = (page: Place) => page.getByRole("contentinfo").filter({ hasText: "Total" });

/** All payments in the books of the providers, as "provider value state". */
export async function books(page: Page): Promise<string[]> {
  const entries: BookEntry[] = await (await page.request.get("/sandbox/books")).json();
  return entries.map(({ provider, value, state }) => `${provider} ${value} ${state}`);
}
