import { beforeEach, expect, test } from "vitest";
import { popupOf, tap } from "../../sandbox/operator";
import { World } from "../../sandbox/world";
import { text } from "./text";

let world: World;
let alertService: World["app"]["alertService"];
let log: string[];

beforeEach(() => {
  world = new World();
  alertService = world.app.alertService;
  log = [];
  world.app.logService.add({ log: (level, message) => log.push(`${level} ${message}`) });
});

const shown = () => popupOf(world.app).request;
const open = () => world.app.popups.layers.length;

const refused = { message: "Sem resposta", data: { message: "Loja fechada" } };

test.each<[string, () => Promise<unknown>, string, string, string[]]>([
  ["info", () => alertService.info("Pronto"), "Info", "Pronto", ["INFO Pronto"]],
  ["warn", () => alertService.warn("Cuidado"), "Aviso", "Cuidado", ["WARN Cuidado"]],
  ["error", () => alertService.error("Falhou"), "Erro", "Falhou", ["ERROR Falhou"]],
  ["alert", () => alertService.alert("Aviso!", "Desfeito"), "Aviso!", "Desfeito", ["INFO Desfeito"]],
  [
    "a server's failure",
    () => alertService.restError(refused, "Falha"),
    "Erro",
    "Sem resposta",
    ["ERROR Sem resposta"],
  ],
  ["no failure", () => alertService.restError(undefined, "Falha"), "Erro", "Falha", ["ERROR Falha"]],
  ["show", () => alertService.show("Vale", "Usado", "Sair"), "Vale", "Usado", []],
])("%s is told, logged and settled when it is closed", async (_case, tell, title, message, logged) => {
  const told = tell();
  expect(shown()).toMatchObject({ title, message });
  expect(log).toEqual(logged);
  await tap(world.app, shown().buttons[0]?.text ?? "");
  await told;
  expect(open()).toBe(0);
});

test("a question gets the operator's answer, and later nothing else", async () => {
  const yes = alertService.confirm("Nova venda?");
  expect(shown().subtitle).toBe("(expira em 40 seg.)");
  await world.clock.advance(39999);
  await tap(world.app, "OK");
  const no = alertService.confirm("Nova venda?", 2500, "Fidelidade", "Sim", "Não");
  expect(shown()).toMatchObject({ title: "Fidelidade", subtitle: "(expira em 2.5 seg.)" });
  await tap(world.app, "Não");
  await world.clock.advance(60000);
  expect([await yes, await no, log]).toEqual([true, false, []]);
});

test("a question that nobody answers in time is a no, and the log tells", async () => {
  const answer = alertService.confirm(text`Remover <b>${"12<3"}</b>?`);
  await world.clock.advance(40000);
  expect([await answer, open()]).toEqual([false, 0]);
  expect(log).toEqual(["WARN A confirmação 'Remover <b>12<3</b>?' foi rejeitada por limite de tempo."]);
});

test.each([0, -1])(
  "a question with the time %s waits for ever; closed from outside it is a no",
  async (time) => {
    const answer = alertService.confirm("Capturar de novo?", time);
    expect(shown().subtitle).toBeUndefined();
    await world.clock.advance(3_600_000);
    expect(open()).toBe(1);
    world.app.popups.closeAll();
    expect(await answer).toBe(false);
  },
);

test("a message that closes by itself counts as read", async () => {
  const answer = alertService.show("Vale", "Usado", undefined, 3000);
  await world.clock.advance(3000);
  expect([await answer, open()]).toEqual([true, 0]);
});

test.each([
  ["OK", "", ""],
  ["OK", "555", "555"],
  ["Cancelar", "555", undefined],
])("a prompt left with %s and the text '%s' gives %s", async (button, typed, answer) => {
  const prompt = alertService.prompt("Telefone", "(00) 00000-0000", "tel");
  const { input } = shown();
  if (input) input.value = typed;
  await tap(world.app, button);
  expect(await prompt).toBe(answer);
});

test("a number is asked for until there is one", async () => {
  const number = alertService.showNumericPopup("Cupons");
  const { input } = shown();
  await tap(world.app, "OK");
  expect([open(), input?.maxLength, input?.digits]).toEqual([1, 3, true]);
  if (input) input.value = "12";
  await tap(world.app, "OK");
  expect(await number).toBe("12");
});

test("a feedback stays for its time, whatever closes the popup before", async () => {
  let over = false;
  const feedback = { type: "success", buttons: [{ text: "Fechar" }] };
  alertService.expirablePopup("views/animatedfeedback", feedback).then(() => {
    over = true;
  });
  await tap(world.app, "Fechar");
  await world.clock.advance(2999);
  expect(over).toBe(false);
  await world.clock.advance(1);
  expect(over).toBe(true);
});
