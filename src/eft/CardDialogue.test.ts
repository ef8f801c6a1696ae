import { beforeEach, describe, expect, test } from "vitest";
import { cardSale } from "../../sandbox/cardSale";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import type { World } from "../../sandbox/world";
import type { EFTCallbackRequest } from "../platform/tef";
import { CardDialogue, type CardHabits } from "./CardDialogue";

type Request = Omit<EFTCallbackRequest, "action">;

let world: World;
beforeEach(async () => {
  world = await cardSale();
});

/** Runs a transaction in which the reader asks only this. */
async function asked(request: Request, habits: CardHabits = { drawnByScreen: true }) {
  const dialogue = new CardDialogue(world.app, habits);
  let answer: unknown[] = [];
  world.tef.plays.push(async (turn) => {
    await turn.show("INSIRA O CARTAO");
    answer = Object.values(await turn.ask(request));
    turn.refuse("");
  });
  dialogue.run({ transactionType: 38 }).catch(() => {});
  await settled();
  return {
    dialogue,
    answer: async () => {
      await settled();
      return answer;
    },
  };
}

test("all that the bar says stands in the log, once", () => {
  const said: unknown[] = [];
  world.app.logService.add({ log: (_level, message) => said.push(message) });
  const dialogue = new CardDialogue(world.app);
  for (const message of ["SENHA", "SENHA", ""]) dialogue.show(message);
  dialogue.clear();
  dialogue.clear();
  expect(said).toEqual(["displayMessage: SENHA", "clearDisplay"]);
});

const options = '(1,"Magnético/Chip")#(2, "Digitado" ,D2)';
const carryOn = ["0", "0", ""];

describe("the reader's request", () => {
  test.each<[Request, answer: unknown[], message?: string]>([
    [{ function: "beep" }, carryOn],
    [{ function: "limpaDisplayTerminal" }, carryOn, ""],
    [{ function: "displayTerminal", mensagem: "SENHA" }, carryOn, "SENHA"],
    [{ function: "displayErro", mensagem: "ERRO" }, carryOn, "ERRO"],
    [{ function: "mensagem", mensagem: "" }, carryOn],
    [{ function: "entraCartao" }, [-1, -1, "-1"]],
    [{ function: "entraData" }, carryOn],
    [{ function: "entraValor" }, carryOn],
    [{ function: "entraMascara" }, carryOn],
    [{ function: "operacaoCancelada" }, carryOn],
    [{ function: "setaOperacaoCancelada" }, carryOn],
    [{ function: "exibirQRCode", qrCode: "0002" }, carryOn],
    [{ function: "removerQRCode" }, carryOn],
    [{ function: "somethingNew" }, carryOn],
  ])("%o needs no operator", async (request, expected, message = "INSIRA O CARTAO") => {
    const { dialogue, answer } = await asked(request);
    expect([await answer(), dialogue.message]).toEqual([expected, message]);
  });

  test.each<[Request, button: string, answer: unknown[]]>([
    [{ function: "solicitaConfirmacao", mensagem: "Confirma?" }, "OK", ["0", "0", "0"]],
    [{ function: "solicitaConfirmacao", mensagem: "Confirma?" }, "Cancel", ["1", "1", "1"]],
    [{ function: "mensagemAlerta", mensagem: "Retire o cartão" }, "OK", carryOn],
  ])("%o is answered with %s", async (request, button, expected) => {
    const { answer } = await asked(request);
    expect(popupOf(world.app).request).toMatchObject({ title: "Transação TEF", message: request.mensagem });
    await tap(world.app, button);
    expect(await answer()).toEqual(expected);
  });

  test.each<[Request, typed: string, answer: string, CardHabits?]>([
    [{ function: "selecionaOpcao", opcoes: options }, "Digitado", "2"],
    [{ function: "selecionaOpcaoEx", opcoes: options }, "Digitado", "D2"],
    [{ function: "entraNumero", iMaximoDigitos: 4 }, "12", "0012"],
    [{ function: "entraNumero", iDigitosExatos: "6", iMaximoDigitos: 4 }, "123", "000123"],
    [{ function: "entraNumero", iMaximoDigitos: 4 }, "012", "012", { numbersAsTyped: true }],
    [{ function: "entraString", maximoDigitos: 6 }, "AB", "0000AB"],
    [{ function: "entraString", maximoDigitos: 1 }, "AB", "AB"],
    [{ function: "entraCodigoSeguranca", tamanhoMax: "4" }, "012", "012"],
    [{ function: "entraDataValidade" }, "0128", "0128"],
  ])("%o, answered with %s, hears %s", async (request, typed, expected, habits) => {
    const { dialogue, answer } = await asked(request, { drawnByScreen: true, ...habits });
    const { question } = dialogue;
    question?.answer(question.options?.find(({ label }) => label === typed) ?? typed);
    expect((await answer())[2]).toBe(expected);
    expect(dialogue.question).toBeUndefined();
  });
});

test("a card that was read needs no confirmation", async () => {
  const { answer } = await asked({ function: "entraCartao" });
  await answer();
  expect(await (await asked({ function: "solicitaConfirmacao" })).answer()).toEqual(["0", "0", "0"]);
});

test("without a place on the screen a question has a window of its own, which only its answer closes", async () => {
  const { popups } = world.app;
  const habits = { afterChoice: "Aguarde...", popupTitle: "TEF - Anulação" };
  const { dialogue, answer } = await asked(
    { function: "selecionaOpcao", label: "TIPO", opcoes: options },
    habits,
  );
  expect([dialogue.title, dialogue.message, dialogue.question?.heading]).toEqual([
    "TEF - Anulação",
    "TIPO",
    "Opções",
  ]);
  popups.goBack();
  expect(popups.layers.map(({ kind }) => kind)).toEqual(["window"]);
  dialogue.question?.answer({ id: "1", label: "", value: "" });
  expect(await answer()).toEqual(["0", "1", "1"]);
  expect([dialogue.message, popups.layers]).toEqual(["Aguarde...", []]);

  const other = await asked({ function: "entraNumero" }, {});
  popups.closeAll();
  expect(await other.answer()).toEqual(carryOn);
});

test("habits may answer a choice, or leave it to the operator", async () => {
  const seen: string[] = [];
  const choose: CardHabits["choose"] = async (title, options) => {
    seen.push(title);
    return options.find(({ label }) => title === "TIPO" && label === "Digitado");
  };
  const habits = { drawnByScreen: true, choose };
  const first = await asked({ function: "selecionaOpcao", label: "TIPO", opcoes: options }, habits);
  expect(await first.answer()).toEqual(["0", "2", "2"]);
  const second = await asked({ function: "selecionaOpcao", label: "REDE", opcoes: options }, habits);
  expect([second.dialogue.question?.options?.length, seen]).toEqual([2, ["TIPO", "REDE"]]);
});

const look = () => world.app.alertService.info("Utilize agora o próximo cartão");
const lookFor: CardHabits["choose"] = (_title, [first]) => look().then(() => first);

test.each<[string, Request, CardHabits, isCancelled: boolean]>([
  [
    "a choice of the app that asks him",
    { function: "selecionaOpcao", opcoes: options },
    { choose: lookFor },
    false,
  ],
  ["a choice", { function: "selecionaOpcao", opcoes: options }, {}, false],
  ["a confirmation", { function: "solicitaConfirmacao", mensagem: "Confirma?" }, {}, false],
  ["a notice", { function: "mensagemAlerta", mensagem: "Retire o cartão" }, {}, false],
  ["a popup that is not the reader's", { function: "somethingNew" }, {}, true],
])(
  "a reader waits for the operator as long as he needs for %s",
  async (_what, request, habits, isCancelled) => {
    world.tef.plays.push(async (turn) => {
      await turn.ask(request);
      await turn.wait(5 * 60_000);
    });
    const dialogue = new CardDialogue(world.app, habits);
    const read = dialogue.run({ transactionType: 38 });
    if (isCancelled) void look();
    await world.clock.advance(5 * 60_000);
    expect(dialogue.isCancelling).toBe(isCancelled);
    // Once he has answered, silence counts again.
    world.app.popups.closeAll();
    await world.clock.advance(110_000);
    expect(dialogue.isCancelling).toBe(isCancelled);
    await world.clock.advance(50_000);
    expect(await read).toBeUndefined();
  },
);

test("whoever wants to leave is asked nothing more, and the reader hears it when it asks", async () => {
  const answers: unknown[] = [];
  const dialogue = new CardDialogue(world.app, { drawnByScreen: true });
  world.tef.plays.push(async (turn) => {
    for (const asked of [
      "entraNumero",
      "displayTerminal",
      "solicitaConfirmacao",
      "mensagemAlerta",
      "operacaoCancelada",
    ])
      answers.push((await turn.ask({ function: asked, mensagem: "RETIRE O CARTAO" })).resultado);
    turn.refuse("CANCELADA");
  });
  const read = dialogue.run({ transactionType: 38 });
  await settled();
  expect(dialogue.canCancel).toBe(true);
  const cancelled = dialogue.cancel();
  expect([dialogue.message, dialogue.canCancel]).toEqual(["Cancelando operação...", false]);
  expect([await cancelled, await read, world.app.popups.layers]).toEqual([true, undefined, []]);
  expect(answers).toEqual(["0", "0", "1", "0", "1"]);

  expect(await dialogue.run({ transactionType: 1, amount: 10 })).toBeUndefined();
  expect(await dialogue.ask("Informe", { label: "Senha", kind: "password" })).toBeUndefined();
  expect(world.tef.turns).toHaveLength(1);
});

test("a reader that gives up while it asks is answered no more: it would take that for its next question's", async () => {
  world.tef.plays.push(async (turn) => {
    void turn.ask({ function: "entraNumero" });
    await turn.wait(60_000);
    turn.refuse("TEMPO ESGOTADO");
  });
  const refused = expect(new CardDialogue(world.app).run({ transactionType: 38 })).rejects.toThrow("TEMPO");
  await world.clock.advance(60_000);
  await refused;
  expect([world.tef.turns.at(-1)?.answers, world.app.popups.layers]).toEqual([[], []]);
});

test("neither a card nor what is typed for it reaches the log, nor do the keys to the card server", async () => {
  const { app } = world;
  const logged: string[] = [];
  for (const level of ["info", "warn", "error"] as const)
    app.logService[level] = (...what: unknown[]) => void logged.push(JSON.stringify(what));
  Object.assign(app.configService.config.tefserver, {
    host: "https://tef.loja",
    httpsPassword: "segredo1",
    certificatePassword: "segredo2",
    certificateActivationKey: "segredo3",
  });
  const dialogue = new CardDialogue(app, { drawnByScreen: true });
  world.tef.plays.push(async (turn) => {
    await turn.ask({ function: "entraCodigoSeguranca", label: "CVV" });
    turn.finish({ Trilha2: "5555444433332222=2912", NumeroCartao: "5555444433332222" });
  });
  const paid = dialogue.run({
    transactionType: 38,
    typedCardNumber: "4111222233334444",
    cardExpirationDate: "0931",
  });
  await settled();
  dialogue.question?.answer("987");
  expect((await paid)?.Trilha2).toContain("5555444433332222");
  expect(logged.join()).toContain("[TEF Callback] Action: InputCallback - Mensagem:  - Label: CVV");
  expect(logged.join()).not.toMatch(/segredo|5555444433332222|4111222233334444|0931|987/);
});
