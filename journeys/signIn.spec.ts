import { callsTo, disturb } from "../sandbox/steer";
import { expect, signIn, test } from "./fixtures";

test("a new terminal is configured by hand, and stays so", async ({ page, world }) => {
  await page.goto("/?terminal=new");
  await page.getByRole("button", { name: "Configurações" }).tap();
  await page.getByLabel("IP / Hostname").fill("localhost");
  await page.getByLabel("Porta (HTTPS)").fill(new URL(world.address).port);
  await page.getByRole("button", { name: "Editar número da loja" }).tap();
  await page.getByRole("button", { name: "OK" }).tap();
  await page.getByRole("textbox", { name: "Edição de número de loja" }).fill("0012");
  await page.getByRole("button", { name: "Salvar" }).tap();
  await page.getByRole("button", { name: "Carregar configurações" }).tap();
  await page.clock.runFor(1500);
  await page.getByRole("button", { name: "OK" }).tap();

  await signIn(page);
  await expect(page.getByRole("heading", { name: "Consulta de Produtos" })).toBeVisible();
  expect(await callsTo(world, "/v1/devices/register")).toHaveLength(1);
});

test("an operator is told why he can't sign in, and does once the cause is gone", async ({ page, world }) => {
  await disturb(world, { path: "/signin-config", drop: true, times: 5 });
  await signIn(page);
  await expect(page.getByText("Erro de comunicação com o Servidor.")).toBeVisible();
  await page.getByRole("button", { name: "OK" }).tap();
  await page.getByRole("button", { name: "Entrar" }).tap();
  await expect(page.getByRole("heading", { name: "Consulta de Produtos" })).toBeVisible();
  expect(await callsTo(world, "/signin-config")).toHaveLength(6);
});

test("when the back office can't check an operator, a supervisor lets him in", async ({ page, world }) => {
  const body = { code: 307, message: "Autenticação indisponível." };
  await disturb(world, { path: "/signin-config", status: 403, body });
  await signIn(page);
  const question = page.getByRole("dialog").filter({ hasText: "é necessário autorização" });
  await question.getByLabel("Usuário").fill("supervisor");
  await question.getByLabel("Senha").fill("1234");
  await question.getByRole("button", { name: "Autorizar" }).tap();
  await expect(page.getByRole("heading", { name: "Consulta de Produtos" })).toBeVisible();
});
