import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { onHandheld } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import type { World } from "../../sandbox/world";
import { Visit } from "../shell/Visit";
import type { Printer } from "./PrinterService";
import { type PrinterChoice, Printing, type PrintingHabits } from "./Printing";
import type { PaperType, PrintContent } from "./receipts";

const contentFor = (paperType: PaperType): PrintContent => ({
  title: "DANFE",
  paperType,
  data: btoa(paperType),
});
const roll = contentFor("THERMAL_42COLS");
const wideRoll = contentFor("THERMAL_56COLS");
const sheet = contentFor("A_SERIES");

/** Opens a terminal with its own printer, in a store with two more. */
async function open(habits?: PrintingHabits) {
  const world = await onHandheld();
  const visit = new Visit(world.clock);
  const printing = new Printing(world.app, visit, habits);
  const start = async (...[contents, closeText]: Parameters<Printing["print"]>) => {
    const job: { printed?: boolean } = {};
    void printing.print(contents, closeText).then((printed) => {
      job.printed = printed;
    });
    await settled();
    return job;
  };
  const choice = () => {
    const window = world.app.popups.layers.find((layer) => layer.kind === "window");
    return window?.ctrl as PrinterChoice | undefined;
  };
  const message = () => `${popupOf(world.app).request.message}`;
  const papers = () => world.backOffice.data.papers.map(({ printer, content }) => [printer, atob(content)]);
  return { world, app: world.app, visit, start, choice, message, papers };
}

test("the only printer that fits prints at once what is made for its paper", async () => {
  const { app, message, papers, start, world } = await open();
  // Nobody knows what this one prints on.
  world.printer.printers = [{ uuid: "3", name: "Outra", paperType: 3 }];
  const job = await start([roll, sheet, { ...sheet, data: "" }], "Sair");
  expect([message(), papers()]).toEqual([
    "Documento impresso na impressora: [Escritório]",
    [["Escritório", "A_SERIES"]],
  ]);
  expect(job.printed).toBeUndefined();
  await tap(app, "Sair");
  expect(job.printed).toBe(true);
  const [call] = await callsTo(world, "/v1/printers/submit");
  expect(call?.body).toEqual({
    printerid: "P2",
    contentType: "application/pdf",
    content: sheet.data,
    title: "DANFE",
    terminal: 7,
  });
});

test("a printer without paper leaves the choice of another, or of none", async () => {
  const { app, choice, message, papers, start, world } = await open();
  const givenUp = await start([wideRoll, roll]);
  choice()?.close();
  await settled();
  expect(givenUp.printed).toBe(false);

  world.printer.state = "empty";
  const job = await start([wideRoll, roll]);
  expect(choice()?.printers.map(({ name }) => name)).toEqual(["Impressora do aparelho", "Caixa 1"]);
  const [own, other] = choice()?.printers ?? [];
  if (own) void choice()?.choose(own);
  await settled();
  expect(message()).toBe("Impressora sem papel.");
  await tap(app, "OK");
  if (other) for (const _tap of [1, 2]) void choice()?.choose(other);
  await settled();
  await tap(app, "OK");
  expect([job.printed, choice(), papers()]).toEqual([true, undefined, [["Caixa 1", "THERMAL_56COLS"]]]);
});

test("what is made for any roll is made once a printer is chosen, which is none for sheets", async () => {
  const { app, choice, message, papers, start } = await open({ jobTitle: "reprint - coupon" });
  let paper = "";
  void start(() => {
    if (!paper) throw new Error("Nada a imprimir.");
    return { ...roll, data: btoa(paper) };
  });
  await settled();
  const { printers, choose } = choice() as PrinterChoice;
  expect(printers.map(({ name }) => name)).toEqual(["Impressora do aparelho", "Caixa 1"]);
  void choose(printers[0] as Printer);
  await settled();
  expect(message()).toBe("Nada a imprimir.");
  await tap(app, "OK");
  paper = "two receipts";
  void choose(printers[0] as Printer);
  await settled();
  expect(papers()).toEqual([["Impressora do aparelho", "two receipts"]]);
});

test.each<[string, PrintingHabits, (world: World) => unknown, string]>([
  ["nobody answers", {}, stopAll, "NO_PRINTERS_FOUND"],
  [
    "nobody answers",
    { noPrinters: "Nenhuma impressora disponível" },
    stopAll,
    "Nenhuma impressora disponível",
  ],
  ["none has this paper", {}, noRolls, "Nenhuma impressora disponível para o documento escolhido!"],
])("when %s, the operator reads why: %j", async (_, habits, prepare, reason) => {
  const { message, start, world } = await open(habits);
  await prepare(world);
  const job = await start([roll]);
  await world.clock.advance(20_000);
  expect([message(), job.printed]).toEqual([reason, false]);
});

async function stopAll(world: World): Promise<void> {
  world.printer.listPrinters = () => new Promise(() => {});
  await disturb(world, { path: "/v1/printers/search", status: 500 });
}
function noRolls({ printer }: World): void {
  printer.printers = [];
}

test("a silent printer has failed after two minutes; then the same can be printed again", async () => {
  const { app, message, papers, start, world } = await open({ searching: null });
  world.printer.state = "silent";
  const job = await start([roll]);
  expect(await start([roll])).toEqual({ printed: false });
  await world.clock.advance(119_000);
  expect([app.busy.text, job.printed]).toEqual(["Imprimindo...", undefined]);
  await world.clock.advance(1000);
  expect([message(), job.printed]).toEqual(["Erro no envio da impressão", false]);
  await tap(app, "OK");

  world.printer.state = "ready";
  await start([roll]);
  expect(papers()).toHaveLength(1);
});

test("what the back office refuses to print is told in its words", async () => {
  const { message, start, world } = await open();
  await disturb(world, {
    path: "/v1/printers/submit",
    status: 200,
    body: { success: false, message: "atolou" },
  });
  await start([wideRoll]);
  expect(message()).toBe("Erro enviando impresso: atolou");
});

test("a lost answer makes no second copy by itself", async () => {
  const { message, papers, start, world } = await open();
  await disturb(world, { path: "/v1/printers/submit", drop: "answer", times: 4 });
  await start([wideRoll]);
  expect([message(), papers().length]).toEqual(["Erro de comunicação com o Servidor.", 1]);
});

test("nothing follows for an operator who has left", async () => {
  const { app, start, visit, world } = await open();
  const job = await start([roll]);
  visit.end();
  app.popups.closeAll();
  await world.clock.advance(1000);
  expect(job.printed).toBeUndefined();
});
