import { readdirSync, statSync, truncateSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "@playwright/test";
import { expect, test } from "./fixtures";

/** Cuts off the end of what the browser wrote last into its databases, as a power cut does. */
function cutLastWrite(profile: string): void {
  const journals = readdirSync(profile, { recursive: true, encoding: "utf8" })
    .filter((name) => /IndexedDB.*\.log$/.test(name))
    .map((name) => join(profile, name));
  expect(journals).toHaveLength(1);
  for (const journal of journals) truncateSync(journal, statSync(journal).size - 20);
}

test("a power cut in the middle of a write costs a terminal nothing, however often it starts", async ({
  world,
  playwright,
  launchOptions,
}, info) => {
  test.slow();
  const profile = info.outputPath("profile");
  const start = async (path: string, work: (page: Page) => Promise<void>) => {
    const options = { ...launchOptions, baseURL: world.address };
    const context = await playwright.chromium.launchPersistentContext(profile, options);
    const page = await context.newPage();
    await page.goto(path);
    await work(page);
    await context.close();
  };
  const signIn = async (page: Page) => {
    await page.getByLabel("Usuário").fill("operador");
    await page.getByLabel("Senha").fill("1234");
    await page.getByRole("button", { name: "Entrar" }).click();
    await expect(page.getByLabel("Código")).toBeVisible();
  };
  // The first address configures the terminal. The other one only finds what is stored.
  await start("/?device=browser", signIn);
  cutLastWrite(profile);
  for (let time = 0; time < 3; time++) await start("/index.html", signIn);
});
