import { statSync } from "node:fs";
import type { Page } from "@playwright/test";
import { test as base, enter } from "../journeys/fixtures";
import { fullShop } from "../sandbox/fullShop";
import type {} from "../sandbox/page";
import type { Running } from "../sandbox/server";
import { disturb } from "../sandbox/steer";
import type { ScreenName } from "../src/shell/states";

type Name = string | RegExp;
const tapped = ["button", "tab", "radio", "checkbox", "option"] as const;

/** How long a screen may load on a busy machine, in milliseconds. */
const LONGEST_LOADING = 20_000;

const pictureOf = (screen: ScreenName) => `pictures/screens/${screen}.png`;

/** Whether this run has taken the picture of the screen. */
export function isTaken(screen: ScreenName): boolean {
  const file = statSync(pictureOf(screen), { throwIfNoEntry: false });
  return file !== undefined && file.mtimeMs >= Number(process.env.PICTURES_SINCE);
}

/** Each walk begins with a fresh back office, whose store has everything switched on. */
export const test = base.extend<{ walker: Walker }>({
  walker: async ({ page, world }, use) => {
    const walker = new Walker(page, world);
    await use(walker);
    await walker.look();
  },
});

/** Goes through the app like an operator, and photographs each screen that has no picture of this run yet. */
export class Walker {
  private calls = 0;

  constructor(
    readonly page: Page,
    readonly world: Running,
  ) {
    const ended = () => this.calls--;
    page.on("request", () => this.calls++);
    page.on("requestfinished", ended).on("requestfailed", ended);
  }

  /** Signs in to a store where everything is switched on, with these settings besides. */
  async signIn(settings: Record<string, unknown> = {}, username = "supervisor"): Promise<void> {
    const { data } = this.world.backOffice;
    Object.assign(data.settings, fullShop);
    for (const [name, value] of Object.entries(settings)) data.settings[`calderine.business.${name}`] = value;
    await this.page.goto("/");
    await this.page.waitForFunction(() => window.app?.screens.current);
    await this.look();
    await enter(this.page, username);
    await this.page.getByRole("button", { name: "Menu" }).waitFor();
  }

  /** Taps the elements with these names, one after the other. */
  async tap(...names: Name[]): Promise<void> {
    for (const name of names) {
      const exact = typeof name === "string";
      const [first, ...others] = tapped.map((role) => this.page.getByRole(role, { name, exact }));
      const any = others.reduce((all, one) => all.or(one), first as NonNullable<typeof first>);
      const target = any.filter({ visible: true }).first();
      await target.waitFor();
      await this.look();
      await target.tap();
      // Photographs the screen at once: some open the next one by themselves.
      await this.look();
    }
  }

  async type(label: Name, value: string, key?: "Enter"): Promise<void> {
    const field = this.page.getByLabel(label, { exact: typeof label === "string" }).first();
    await field.fill(value);
    if (key) await field.press(key);
  }

  /** Holds a code before the camera. */
  async read(code: string): Promise<void> {
    await this.type("O que o aparelho lê", code);
    await this.tap("Ler");
  }

  /** Types the codes of these products, and opens the cart. */
  async fillCart(...codes: string[]): Promise<void> {
    await this.tap("Menu", "Consultar Produtos");
    for (const code of codes) {
      await this.type("Código", code, "Enter");
      await this.tap("Adicionar ao carrinho");
    }
    await this.tap("Carrinho");
  }

  /** Finds the customer by this document, and takes him into the sale. */
  async identify(document = "52998224725"): Promise<void> {
    await this.tap("Cliente", "CPF");
    await this.type("CPF", document, "Enter");
    await this.tap("Selecionar");
    await this.agree();
  }

  /** Answers every open dialog with "OK". */
  async agree(): Promise<void> {
    await this.look();
    while (await this.page.getByRole("dialog").count()) await this.tap("OK");
  }

  /** Photographs the screen once it is at rest. */
  async look(): Promise<void> {
    const { page } = this;
    // The wait has a limit: where the customer pays by phone, the last call stays open until he does.
    for (let waited = 0; waited < LONGEST_LOADING; waited += 150) {
      await page.waitForTimeout(150);
      if (!this.calls && !(await page.evaluate(() => window.app?.busy.text))) break;
    }
    const screen = await this.screen();
    if (!screen || isTaken(screen)) return;
    const loading = page.locator("[aria-busy=true]").first();
    await loading.waitFor({ state: "hidden", timeout: LONGEST_LOADING }).catch(() => {});
    if (screen === (await this.screen())) await this.photograph(screen);
  }

  /**
   * Photographs a screen that closes by itself. To keep it open, the answer of `path`, which it waits for, is delayed.
   */
  async catch(screen: ScreenName, path: string, open: () => Promise<unknown>): Promise<void> {
    await disturb(this.world, { path, delay: 5000 });
    // Waits for `open` only at the end: a tap in it takes until the next screen is at rest.
    const opened = open();
    await this.page.waitForFunction((name) => window.app?.screens.current?.state.name === name, screen);
    // Waits until the screen has slid in.
    await this.page.waitForTimeout(1000);
    await this.photograph(screen);
    await opened;
  }

  /** Takes the picture without short messages, such as notes. */
  async photograph(screen: ScreenName): Promise<void> {
    const style = ".note, .snackbar { display: none }";
    await this.page.screenshot({ path: pictureOf(screen), style, animations: "disabled" });
  }

  /** The name of the current screen; none while a popup covers it. */
  private screen(): Promise<ScreenName | undefined> {
    return this.page.evaluate(() => {
      const { popups, screens } = window.app ?? {};
      return popups?.layers.length ? undefined : screens?.current?.state.name;
    });
  }
}
