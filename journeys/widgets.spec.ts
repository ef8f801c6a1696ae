/*
 * Tries the app's building blocks one by one in a gallery, without signing in or selling anything.
 * Each test opens the gallery's page for one kind of widget through `open`, then works it by keys,
 * taps or the page's clock. Fields are judged by the text they hold, and popups by their name,
 * their focus and what lies on top at a point of the screen.
 */
import type { Page } from "@playwright/test";
import { expect, test } from "./fixtures";

/** Opens a page of the gallery. */
async function open(page: Page, name: string): Promise<void> {
  await page.goto(`gallery.html#${name}`);
  await expect(page.getByRole("heading", { name })).toBeVisible();
}

test("an amount enters from the right, and a keystroke beyond its bound is undone", async ({ page }) => {
  await open(page, "Campos");
  const price = page.getByLabel("Preço novo");
  await expect(price).toHaveValue(/^R\$\s0,00$/);
  await price.focus();
  // The digits push in from the right and the letter is dropped: 1, 2 and 3 make 1,23. The
  // patterns use `\s` because it also matches a no-break space after the currency sign.
  await page.keyboard.type("12x3");
  await expect(price).toHaveValue(/^R\$\s1,23$/);
  await price.press("Backspace");
  await expect(price).toHaveValue(/^R\$\s0,12$/);
  // Imitates input that comes without key events and without a pause. Each character is added to
  // whatever the field holds by then: whether that is still a bare "1" or already 0,01, the 2 has
  // to make it 0,12.
  await price.evaluate((field: HTMLInputElement) => {
    field.value = "";
    for (const key of "12") {
      field.value += key;
      field.dispatchEvent(new Event("input", { bubbles: true }));
    }
  });
  await page.clock.runFor(100);
  await expect(price).toHaveValue(/^R\$\s0,12$/);

  const bounded = page.getByLabel("Valor até R$ 5.000,00");
  await bounded.focus();
  await page.keyboard.press("End");
  // One more digit would turn 1.234,56 into 12.345,67, which is beyond 5.000,00, so the old amount
  // stays.
  await page.keyboard.type("7");
  await expect(bounded).toHaveValue(/^R\$\s1\.234,56$/);

  // An amount that is tapped again is replaced by what is typed.
  await price.tap();
  // Added to the 0,12 that is there, these keys would give 125,00 instead.
  await page.keyboard.type("500");
  await expect(price).toHaveValue(/^R\$\s5,00$/);
});

test("a percentage takes its digits before the sign, wherever it is tapped", async ({ page }) => {
  await open(page, "Campos");
  const discount = page.getByLabel("Desconto");
  await discount.tap();
  await discount.press("Backspace");
  await discount.press("2");
  await expect(discount).toHaveValue("12%");
  // After 12, the 5 would make 125. Unlike the amount with a bound, this field goes to its highest
  // value, 100, instead of keeping the old one.
  await discount.pressSequentially("50");
  await expect(discount).toHaveValue("100%");
  // Runs three times, once for each digit of 100.
  for (const _ of "100") await discount.press("Backspace");
  await discount.pressSequentially("2,5");
  // The comma is taken but the 5 after it is not. The next Backspace therefore removes the comma,
  // and 7 makes 27.
  await expect(discount).toHaveValue("2,%");
  await discount.press("Backspace");
  await discount.press("7");
  await expect(discount).toHaveValue("27%");
});

test("a tapped suggestion completes the e-mail", async ({ page }) => {
  await open(page, "Campos");
  const field = page.getByRole("textbox", { name: "E-mail" });
  await field.pressSequentially("ana@u");
  await page.getByRole("button", { name: "ana@uol.com.br" }).tap();
  await expect(field).toHaveValue("ana@uol.com.br");
  // The tap comes while the address is still half typed, and must not leave a complaint about it.
  await expect(page.getByLabel("Verifique o e-mail")).toBeHidden();
  await expect(page.getByRole("button", { name: "ana@uol.com.br" })).toBeHidden();
});

test("popups work by keyboard alone, and the focus returns to where it was", async ({ page }) => {
  await open(page, "Popups");
  const opener = page.getByRole("button", { name: "Pergunta" });
  await opener.focus();
  await page.keyboard.press("Enter");
  const question = page.getByRole("dialog", { name: "Telefone do cliente" });
  await expect(question.getByRole("textbox")).toBeFocused();
  await page.keyboard.press("Escape");
  await expect(question).toBeHidden();
  await expect(opener).toBeFocused();

  // The opener is not focused again here: this Enter works because closing the popup gave the
  // focus back.
  await page.keyboard.press("Enter");
  await expect(question.getByRole("textbox")).toBeFocused();
  await page.keyboard.type("11");
  await page.keyboard.press("Enter");
  await expect(question).toBeHidden();
  await expect(opener).toBeFocused();
});

test("a number popup takes up to three digits and nothing else", async ({ page }) => {
  await open(page, "Popups");
  await page.getByRole("button", { name: "Número" }).tap();
  const number = page.getByRole("dialog", { name: "Cupons de troca" }).getByRole("textbox");
  // The letters are skipped, and the 4 is refused because 1, 2 and 3 have filled the field.
  await number.pressSequentially("1a2b34");
  await expect(number).toHaveValue("123");
});

test("with large letters on a narrow screen a long address and all pages of a list stay in sight", async ({
  page,
}) => {
  await page.setViewportSize({ width: 320, height: 640 });
  // The browser's font size is set through the DevTools protocol, which ties this test to
  // Chromium. It is set before the page is opened, so that the first layout already uses it.
  const session = await page.context().newCDPSession(page);
  await session.send("Page.setFontSizes", { fontSizes: { standard: 21 } });
  await open(page, "Listas");
  const { x = 0, width = 0 } = (await page.getByLabel("Próxima página").boundingBox()) ?? {};
  expect(x + width).toBeLessThanOrEqual(320);
  const customer = page.getByRole("button", { name: "maria.aparecida@uol.com.br" });
  // A row scrolls sideways when its content is wider than itself; a difference of 0 means that the
  // whole address fits.
  expect(await customer.evaluate((row) => row.scrollWidth - row.clientWidth)).toBe(0);
});

test("Escape does not break a wait, however often it is pressed", async ({ page }) => {
  await open(page, "Popups");
  // Without `exact` the name would also match "Esperas seguidas".
  await page.getByRole("button", { name: "Espera", exact: true }).tap();
  // One press would prove too little: Chromium may close a dialog at a repeated Escape even if the
  // page has prevented the first.
  for (let time = 0; time < 3; time++) await page.keyboard.press("Escape");
  await expect(page.getByRole("dialog", { name: "Por favor, aguarde..." })).toBeVisible();
});

test("a wait keeps taps away before it is seen", async ({ page }) => {
  await open(page, "Popups");
  await page.getByRole("button", { name: "Espera", exact: true }).tap();
  const wait = page.getByRole("dialog", { name: "Por favor, aguarde..." });
  await wait.evaluate((dialog) => {
    // Holds the fade-in at its very start, where the dialog is open but still transparent.
    // `elementFromPoint` pays no heed to opacity, so it tells what a tap would hit.
    for (const animation of dialog.getAnimations()) {
      animation.pause();
      animation.currentTime = 0;
    }
  });
  await expect(wait).toHaveCSS("opacity", "0");
  const hit = () => page.evaluate(() => document.elementFromPoint(180, 320)?.closest("dialog")?.className);
  expect(await hit()).toBe("busy");
});

test("works that follow each other share a dialog, and each lies above what opened before it", async ({
  page,
}) => {
  await open(page, "Popups");
  await page.getByRole("button", { name: "Esperas seguidas" }).tap();
  const first = page.getByRole("dialog", { name: "Autorizando pagamento..." });
  // Marks the element itself. If the next work shows up under another name but with this id, the
  // dialog was reused and not replaced.
  await first.evaluate((dialog) => dialog.setAttribute("id", "first"));
  await page.clock.runFor(5000);
  await expect(page.getByRole("dialog", { name: "Imprimindo..." })).toHaveId("first");

  const onTop = () =>
    page.evaluate(() => document.elementFromPoint(180, 320)?.closest("dialog")?.getAttribute("aria-label"));
  await page.clock.runFor(5000);
  // Polls, because the page may need a moment to draw after its clock has moved.
  await expect.poll(onTop).toBe("Por favor, aguarde...");
  await page.clock.runFor(5000);
  await expect.poll(onTop).toBe("Info");
});

test("of two popups the newest is seen and heard, then the other", async ({ page }) => {
  await open(page, "Popups");
  await page.getByRole("button", { name: "Dois avisos" }).tap();
  const newest = page.getByRole("dialog", { name: "Aviso" });
  // The description is what a screen reader adds to the dialog's name, so this covers the "heard"
  // part.
  await expect(newest).toHaveAccessibleDescription("Este é o mais novo.");
  await newest.getByRole("button", { name: "OK" }).tap();
  await page.getByRole("dialog", { name: "Info" }).getByRole("button", { name: "OK" }).tap();
  await expect(page.getByRole("dialog")).toHaveCount(0);
});

test("documents are drawn, opened by a tap and held for more", async ({ page }) => {
  await open(page, "Documentos");
  await expect(page.getByRole("img", { name: "Documento" }).first()).toBeVisible();
  await expect(page.getByText("Falha no carregamento")).toBeAttached();
  const card = page.getByRole("button", { name: "Documento" }).first();
  await card.tap();
  await expect(page.getByRole("status").getByText("Abrir")).toBeVisible();
  // A long press on a touch screen raises this event; sending it directly spares the test the
  // holding.
  await card.dispatchEvent("contextmenu");
  await expect(page.getByRole("status").getByText("Imprimir")).toBeVisible();
});

test("one section is open at a time, and its list fetches more at its end", async ({ page }) => {
  await open(page, "Seções");
  await page.getByText("Todos").tap();
  await expect(page.getByText("Leve 3, pague 2.")).toBeHidden();
  await expect(page.getByText("Mostrar mais")).toBeAttached();
  // Bringing the last row into view is what makes the list fetch. The rows arrive later, hence the
  // poll, which counts those of the open section alone.
  await page.getByRole("listitem").last().scrollIntoViewIfNeeded();
  await expect.poll(() => page.locator("details[open] li").count()).toBeGreaterThan(10);
});
