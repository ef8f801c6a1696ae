import { mkdirSync } from "node:fs";
import type { Page } from "@playwright/test";
import { enter } from "../journeys/fixtures";
import type {} from "../sandbox/page";
import type { Running } from "../sandbox/server";
import type { ScreenName } from "../src/shell/states";

export const FOLDER = "pictures/screens";
mkdirSync(FOLDER, { recursive: true });

/** Somebody who goes through the app, and photographs every screen where nobody has been before. */
export class Walker {
  private requests = 0;

  constructor(
    readonly page: Page,
    readonly server: Running,
    private readonly seen: Set<ScreenName>,
  ) {
    page.setDefaultTimeout(60_000);
    page.on("request", () => this.requests++);
    for (const end of ["requestfinished", "requestfailed"] as const)
      page.on(end as "requestfinished", () => this.requests--);
  }

  /** Taken by the terminals at their next sign-in. */
  set(settings: Record<string, unknown>): void {
    for (const [name, value] of Object.entries(settings))
      this.server.backOffice.data.settings[`calderine.business.${name}`] = value;
  }

  async signIn(username = "supervisor", address = "/"): Promise<void> {
    await this.page.goto(`${this.server.address}${address}`);
    await this.look();
    await enter(this.page, username);
    await this.look();
  }

  /** Taps what bears these names, one after the other. */
  async tap(...names: (string | RegExp)[]): Promise<void> {
    for (const name of names) {
      const exact = typeof name === "string";
      const byRole = (["button", "tab", "radio", "checkbox", "option"] as const).map((role) =>
        this.page.getByRole(role, { name, exact }),
      );
      const [first, ...others] = byRole;
      const any = others.reduce((all, one) => all.or(one), first ?? this.page.getByText(name));
      const target = any.filter({ visible: true }).first();
      await target.waitFor();
      await this.look();
      await target.tap();
      await this.look();
    }
  }

  /** Fills a field, and goes on by Enter when told so. */
  async type(label: string | RegExp, value: string, key?: "Enter"): Promise<void> {
    const field = this.page.getByLabel(label, { exact: typeof label === "string" }).first();
    await field.fill(value);
    if (key) await field.press(key);
    await this.look();
  }

  /** Holds a code before the camera. */
  async read(code: string): Promise<void> {
    await this.type("O que o aparelho lê", code);
    await this.tap("Ler");
  }

  /** Types the codes of these products, and opens the cart. */
  async fillCart(...codes: string[]): Promise<void> {
    await this.tap("Informar Manualmente");
    for (const code of codes) {
      await this.type("Código", code, "Enter");
      await this.tap("Adicionar ao carrinho");
    }
    await this.tap("Carrinho");
  }

  /** The customer of the sale that is in the cart. */
  async identify(document: string): Promise<void> {
    await this.tap("Identificar cliente", "CPF");
    await this.type("CPF", document, "Enter");
    await this.tap("Selecionar");
    await this.agree();
    await this.tap("Carrinho");
  }

  /** From the cart, by this method. */
  async pay(method: string): Promise<void> {
    await this.tap("Pagar", method);
    await this.agree();
  }

  /** Closes whatever is told or asked. */
  async agree(): Promise<void> {
    while (await this.page.evaluate(() => window.app?.popups.layers.length)) await this.tap("OK");
  }

  /** Photographs the screen once it is at rest, if it is a new one. */
  async look(): Promise<void> {
    const { page, seen } = this;
    do await page.waitForTimeout(200);
    while (this.requests > 0);
    await page.waitForFunction(() => window.app?.screens.current && !window.app.busy.text);
    const name = await page.evaluate(() => {
      const { popups, screens } = window.app ?? {};
      return popups?.layers.length ? undefined : screens?.current?.state.name;
    });
    if (!name || seen.has(name)) return;
    seen.add(name);
    // Pictures arrive, and passing notes go.
    await page.waitForTimeout(500);
    await page.screenshot({ path: `${FOLDER}/${name}.png` });
  }
}
