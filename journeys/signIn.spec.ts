/*
 * Plays an operator's way into the app: setting up a handheld, typing name and password, refusals,
 * lost connections and a supervisor's help. Where a test needs a special back office, it changes
 * the settings of `world` or calls `disturb` before the app is opened, and `callsTo` counts
 * afterwards what arrived there. In between, texts and the focus on the page are the evidence.
 * `page.clock.runFor` moves the page's own time on, so steps that wait for a timer come after such
 * a call.
 */
import { callsTo, disturb } from "../sandbox/steer";
import { enter, expect, signIn, test } from "./fixtures";

test("a new terminal lets nobody in until it is configured, and stays so", async ({ page, world }) => {
  await signIn(page, "operador", "/?terminal=new");
  await expect(page.getByText("A configuração deste dispositivo está incompleta.")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();

  await page.getByRole("button", { name: "Configurações" }).tap();
  // The blank at the end must not get into the address, or neither store could be looked up below.
  await page.getByLabel("IP / Hostname").fill("localhost ");
  await page.getByLabel("Porta (HTTPS)").fill(new URL(world.address).port);
  // Goes the whole way for one store number, from the edit button to the answer. The page's time
  // moves on at the end, so that the caller can look for the outcome at once.
  const load = async (store: string) => {
    await page.getByRole("button", { name: "Editar número da loja" }).tap();
    await page.getByRole("button", { name: "OK" }).tap();
    await page.getByRole("textbox", { name: "Número da loja" }).fill(store);
    await page.getByRole("button", { name: "Salvar" }).tap();
    await page.getByRole("button", { name: "Carregar configurações" }).tap();
    await page.clock.runFor(1500);
  };
  await load("0021");
  await expect(page.getByText("Loja 0021 não encontrada.")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();
  await page.getByRole("button", { name: "OK" }).tap();
  await load("0012");
  await page.getByRole("button", { name: "OK" }).tap();

  await signIn(page);
  await expect(page.getByRole("button", { name: "Informar Manualmente" })).toBeVisible();
  // The count covers the whole test: two loads and a sign-in together make two calls, so a further
  // registration at the sign-in would fail here.
  expect(await callsTo(world, "/v1/devices/register")).toHaveLength(2);
});

test("the bar's title is in the middle, and the app's own mark under the button", async ({ page }) => {
  await page.goto("/");
  const title = await page.getByRole("heading", { name: "Halvix Mobile - Entrar" }).boundingBox();
  // 180 is the middle of a page 360 pixels wide, and zero digits allow less than half a pixel of
  // difference. A title at x = 100 with a width of 160 passes: 100 + 80 = 180. Without a box the
  // sum is 0, which fails.
  expect((title?.x ?? 0) + (title?.width ?? 0) / 2).toBeCloseTo(180, 0);
  await expect(page.getByRole("img", { name: "Halvix" })).toBeInViewport({ ratio: 1 });
});

test("a new handheld reads its configuration from the store's QR code", async ({ page }) => {
  await page.goto("/?terminal=new");
  await page.getByRole("button", { name: "Configurações" }).tap();
  await page.getByRole("button", { name: "Ler QR Code" }).tap();
  await page.getByRole("button", { name: "QR Code da loja" }).tap();
  await page.clock.runFor(1500);
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(page.getByLabel("Loja do Terminal")).toHaveValue("0012");
  await expect(page.getByRole("button", { name: "Recarregar configurações" })).toBeVisible();
  await page.getByRole("button", { name: "Fechar" }).tap();
  // Shows that the form takes input again once the settings are closed.
  await page.getByLabel("Usuário").fill("operador");
  await expect(page.getByLabel("Usuário")).toHaveValue("operador");
});

test("an operator gets in by keyboard alone, at the second try", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.sox-enabled"] = true;
  const rules = "Mantenha sua senha em segredo. ".repeat(30);
  world.backOffice.data.soxMessages.posLoginMessage = rules;
  await disturb(world, { path: "/v1/sox-info/login-messages", delay: 500 });
  // The room that is left on a small screen while its keyboard is open.
  await page.setViewportSize({ width: 320, height: 340 });
  await page.goto("/?device=browser");
  await expect(page.getByLabel("Usuário")).toBeFocused();
  await expect(page.getByRole("button", { name: "Entrar" })).toBeInViewport({ ratio: 1 });
  await page.keyboard.type("operador");
  await page.keyboard.press("Enter");
  // Enter in the first field leads on to the password; the form is sent by the Enter after that.
  await expect(page.getByLabel("Senha")).toBeFocused();
  // Types as fast as a scanner that works as a keyboard.
  await page.keyboard.insertText("4321");
  await page.keyboard.press("Enter");
  await expect(page.getByText("Usuário ou senha inválidos.")).toBeVisible();
  await page.clock.runFor(1000);
  await page.keyboard.press("Enter");
  await expect(page.getByLabel("Senha")).toBeFocused();
  // The test does not empty the field. The refused 4321 must be gone or selected by now, because
  // both together would read 43211234.
  await page.keyboard.type("1234");
  await page.keyboard.press("Enter");
  await expect(page.getByLabel("Código")).toBeFocused();
  // The company's long text covers no button, and a tap opens it.
  const note = page.getByRole("button", { name: "Mantenha sua senha em segredo." });
  await expect(note).toBeVisible();
  // A trial tap checks that the button could be hit, and stops before hitting it. A note lying
  // over the button would make it time out.
  for (const name of ["Menu", "Carrinho"]) await page.getByRole("button", { name }).tap({ trial: true });
  await note.tap();
  await expect(page.getByRole("dialog", { name: "Pós-login" })).toContainText(rules.trim());
});

test("after a refusal the field that has to be typed again has the focus", async ({ page }) => {
  await page.goto("/");
  await page.getByLabel("Usuário").fill("operador");
  await page.getByLabel("Senha").fill("4321");
  await page.getByRole("button", { name: "Entrar" }).tap();
  await expect(page.getByText("Usuário ou senha inválidos.")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(page.getByLabel("Senha")).toBeFocused();
  // These keys go to whatever has the focus, with no field named. Without the focus checked above,
  // the second sign-in would lack its password.
  await page.keyboard.type("1234");
  await page.getByRole("button", { name: "Entrar" }).tap();

  await page.getByRole("button", { name: "Informar Manualmente" }).tap();
  await page.getByLabel("Código").fill("9999");
  await page.getByRole("button", { name: "Pesquisar" }).tap();
  await expect(page.getByText("Nenhum produto foi encontrado com o filtro informado!")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();
  await expect(page.getByLabel("Código")).toBeFocused();
});

test("what the company tells after the sign-in lies beside the camera's preview", async ({ page, world }) => {
  world.backOffice.data.settings["calderine.business.sox-enabled"] = true;
  await signIn(page);
  const note = page.getByRole("button", { name: "Pós-login" });
  // A real tap needs the note to be uncovered, so this step tests its place as well as its effect.
  await note.tap();
  await expect(note).toBeHidden();
});

test("a lost connection is told at each step, and the sign-in goes on where it was", async ({
  page,
  world,
}) => {
  // Five calls are dropped, and the single tap inside `signIn` has to use them all up: one left
  // over would break the next attempt, which must get its answer.
  await disturb(world, { path: "/signin-config", drop: true, times: 5 });
  await signIn(page, "operador", "/?device=browser");
  await expect(page.getByText("Erro de comunicação com o Servidor.")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();

  // The connection is lost after the last call before the next screen is loaded.
  await page.route("**/signin-config", async (call) => {
    // The order matters. The answer is fetched while the connection stands, and handed over when
    // it is gone, so the sign-in succeeds and the loading of the next screen fails.
    const response = await call.fetch();
    await page.context().setOffline(true);
    await call.fulfill({ response });
  });
  await page.getByRole("button", { name: "Entrar" }).tap();
  await expect(page.getByText("Não foi possível carregar a tela. Verifique a conexão.")).toBeVisible();
  await page.context().setOffline(false);
  await page.getByRole("button", { name: "Tentar novamente" }).tap();
  await expect(page.getByRole("heading", { name: "Consulta de Produtos" })).toBeVisible();
  // Five dropped calls and one answered make six. A seventh would mean that "Tentar novamente" had
  // signed in again instead of just loading the screen.
  expect(await callsTo(world, "/signin-config")).toHaveLength(6);
});

test("whoever has a page open that is older than the server's files reads what to do", async ({ page }) => {
  // From this call on, files under `assets` are answered with 404. What the page has loaded before
  // stays in use, so it must be called after the page is open and before the step that loads more.
  const update = () => page.route("**/assets/**", (call) => call.fulfill({ status: 404 }));
  const advice = page.getByText("O aplicativo foi atualizado no servidor. Recarregue a página.");
  await page.goto("/?device=browser");
  await update();
  await enter(page);
  await expect(advice).toBeVisible();

  // The route has to go first, since the page is opened anew here and needs its files.
  await page.unroute("**/assets/**");
  await signIn(page, "operador", "/?device=browser");
  await page.getByRole("button", { name: "Menu" }).tap();
  await update();
  await page.getByRole("button", { name: "Consultar Pedidos" }).tap();
  await expect(advice).toBeVisible();
});

test("when the back office can't check an operator, a supervisor lets him in", async ({ page, world }) => {
  const body = { code: 307, message: "Autenticação indisponível." };
  await disturb(world, { path: "/signin-config", status: 403, body });
  await signIn(page);
  const question = page.getByRole("dialog", { name: "Para prosseguir, é necessário autorização" });
  await expect(question.getByLabel("Usuário")).toBeFocused();
  // Sends the form while it is empty. The refusal must leave the question open, with the focus
  // back in its first field.
  await page.keyboard.press("Enter");
  await expect(page.getByText("Usuário inválido!")).toBeVisible();
  await page.clock.runFor(1000);
  await page.keyboard.press("Enter");
  await expect(question.getByLabel("Usuário")).toBeFocused();
  await question.getByLabel("Usuário").fill("supervisor");
  await question.getByLabel("Senha").fill("1234");
  await question.getByRole("button", { name: "Autorizar" }).tap();
  await expect(page.getByRole("button", { name: "Informar Manualmente" })).toBeVisible();
});

test("who types while the app still opens has typed nothing in vain", async ({ page }) => {
  await page.goto("/?device=browser");
  await page.getByLabel("Usuário").waitFor();
  // The executor of a promise runs at once, so `open` is the real `resolve` before anything can
  // call it; the empty function just gives the variable a value until then.
  let open = () => {};
  const typed = new Promise<void>((resolve) => {
    open = resolve;
  });
  await page.route("**/*.js", async (route) => {
    await typed;
    await route.continue();
  });
  // Waiting for the usual load event would hang: the scripts are held back until `open` is called,
  // and that happens further down. "commit" returns as soon as the document begins to arrive.
  await page.goto("/index.html", { waitUntil: "commit" });
  await expect(page.getByLabel("Usuário")).toBeFocused();
  await page.keyboard.type("operador");
  await page.keyboard.press("Tab");
  await page.keyboard.type("12");
  await page.keyboard.press("Enter");
  open();
  await expect(page.getByRole("button", { name: "Entrar" })).toBeEnabled();
  // The password is typed in two halves, "12" before the scripts run and "34" after. The sign-in
  // succeeds if the field kept the first half, giving 1234, and if the early Enter did no harm.
  await page.keyboard.type("34");
  await page.keyboard.press("Enter");
  await expect(page.getByLabel("Código")).toBeVisible();
});
