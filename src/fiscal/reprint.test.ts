import { expect, test } from "vitest";
import { settled } from "../../sandbox/devices/handClock";
import { popupOf, tap } from "../../sandbox/operator";
import { signedIn } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import type { Business } from "../foundation/Business";
import type { PastReceipt } from "./ReprintService";
import { openReprint } from "./reprint";
import type { reprintOptionsCtrl } from "./reprintOptionsCtrl";
import type { reprintReceiptListCtrl } from "./reprintReceiptListCtrl";
import type { reprintSearchCtrl } from "./reprintSearchCtrl";

async function open(business: Partial<Business> = {}) {
  const world = await signedIn();
  const { app } = world;
  Object.assign(app.configService.config.business, business);
  await app.screens.go("calderine.operations");
  await openReprint(app);
  return {
    app,
    world,
    ctrl: <Ctrl>() => app.screens.current?.ctrl as Ctrl,
    shown: () => app.screens.current?.state.name,
    read: () => `${popupOf(app).request.message}`,
  };
}

const SEARCH = "calderine.reprintsearch";
const OPTIONS = "calderine.reprintoptions";

test.each([
  [undefined, SEARCH, undefined],
  ["document", SEARCH, "DOCUMENT"],
  ["NSU;OTHER", SEARCH, "NSU"],
  ["NSU;LAST_STORE_TRANSACTIONS", OPTIONS, ["NSU", "LAST_STORE_TRANSACTIONS"]],
  ["LAST_TERMINAL_TRANSACTIONS", OPTIONS, ["LAST_TERMINAL_TRANSACTIONS"]],
])(
  "receipts found by %s begin at %s; back leads to the operations",
  async (reprint_options, screen, params) => {
    const { app, shown } = await open({ reprint_options });
    const { option, options } = app.screens.current?.params ?? {};
    expect([shown(), option ?? options]).toEqual([screen, params]);
    await app.utilService.navigateBack();
    expect(shown()).toBe("calderine.operations");
  },
);

type Form = Partial<Record<"document" | "storeNumber" | "terminalNumber" | "nsu" | "from" | "to", string>>;
const cpf = { document: "52998224725" };
const none = "Não há cupons disponíveis para reimpressão com os dados pesquisados!";

test.each<[string, Form, expected: string]>([
  ["DOCUMENT", {}, "CPF/CNPJ vazio ou inválido"],
  ["DOCUMENT", { document: "5299822472" }, "CPF/CNPJ vazio ou inválido"],
  ["DOCUMENT", { ...cpf, from: "" }, "Data (início) inválida!"],
  ["DOCUMENT", { ...cpf, from: "31022027" }, "Data (início) inválida!"],
  ["DOCUMENT", { ...cpf, to: "1003" }, "Data (fim) inválida!"],
  ["DOCUMENT", { ...cpf, from: "11032027", to: "12032027" }, "Data (início) superior à data atual!"],
  ["DOCUMENT", { ...cpf, from: "01032027", to: "09032027" }, "Data (fim) inferior à data atual!"],
  ["DOCUMENT", { ...cpf, from: "02032027" }, "Intervalo entre datas deve ser de no máximo 7 dias!"],
  ["DOCUMENT", { document: "00000000191", from: "03032027" }, none],
  ["NSU", { storeNumber: "12a" }, "Número da loja vazio ou inválido!"],
  ["NSU", { storeNumber: "12", terminalNumber: "x" }, "Número do terminal inválido!"],
  ["NSU", { storeNumber: "12", nsu: "1-2" }, "Número do NSU inválido!"],
  ["NSU", { storeNumber: "12", nsu: "100" }, none],
])("a search by %s for %j is answered: %s", async (reprint_options, form, expected) => {
  const { ctrl, read, world } = await open({ reprint_options, reprint_max_interval_days: 7 });
  const search = ctrl<reprintSearchCtrl>();
  const { document, from, to, ...numbers } = form;
  search.document.text = document ?? "";
  Object.assign(search, numbers);
  if (from !== undefined) search.initialDate.digits = from;
  if (to !== undefined) search.finalDate.digits = to;
  void search.search();
  await settled();
  expect(read()).toBe(expected);
  expect(await callsTo(world, "/v1/receipt/search")).toHaveLength(expected === none ? 1 : 0);
});

test("who has a receipt's numbers but not its day finds it", async () => {
  const { ctrl, shown, world } = await open({ reprint_options: "NSU" });
  const search = ctrl<reprintSearchCtrl>();
  Object.assign(search, { storeNumber: "12", terminalNumber: "7", nsu: "100" });
  search.initialDate.digits = "";
  await search.search();
  expect(shown()).toBe("calderine.reprintreceiptlist");
  const { receipts } = ctrl<reprintReceiptListCtrl>();
  expect(new Set(receipts.map(({ nsu, terminalNumber }) => `${terminalNumber}/${nsu}`))).toEqual(
    new Set(["7/100"]),
  );
  const [call] = await callsTo(world, "/v1/receipt/search");
  expect(call?.body).toEqual({
    companyNumber: "00001",
    storeNumber: "12",
    terminalNumber: "7",
    nsu: "100",
    finalDate: "2027-03-10T00:00:00-03:00",
  });
});

const receipt = (nsu: number, text?: string): PastReceipt => ({
  date: "2027-03-10T22:30:00-03:00",
  terminalNumber: 7,
  nsu,
  totalValue: 10,
  ...(text !== undefined && { printContent: text }),
});

/** Opens the list of these receipts, and chooses those at these places. */
async function choose(receipts: PastReceipt[], ...places: number[]) {
  const opened = await open({ reprint_options: "LAST_STORE_TRANSACTIONS" });
  const { ctrl, world } = opened;
  world.backOffice.data.printers.pop();
  await disturb(world, { path: "/v1/receipt/search-last-transactions", status: 200, body: { receipts } });
  await ctrl<reprintOptionsCtrl>().searchLastOfStore();
  const list = ctrl<reprintReceiptListCtrl>();
  for (const place of places) list.toggle(list.receipts[place] as PastReceipt);
  void list.print();
  await settled();
  return opened;
}

test("receipts come out as one, in the order in which they were chosen; then the next sale may begin", async () => {
  const receipts = [
    receipt(1, btoa("um\n")),
    receipt(2, btoa("dois\n")),
    receipt(3, btoa("três\n")),
    receipt(4),
  ];
  const { app, read, shown, world } = await choose(receipts, 2, 0, 3, 1, 0);
  expect(read()).toBe("Documento impresso na impressora Caixa 1. Sem texto para imprimir: cupom 4.");
  expect(world.backOffice.data.papers).toMatchObject([
    { title: "reprint - coupon", content: btoa("três\ndois\n") },
  ]);
  await tap(app, "OK");
  await expect.poll(shown).toBe("calderine.productsearch");
});

test.each([
  [undefined, "Dados para impressão não foram retornados"],
  ["?", "Falha inesperada durante impressão"],
])("a receipt with the text %s can't be printed, and stays chosen", async (text, reason) => {
  const { ctrl, read } = await choose([receipt(1, text)], 0);
  expect([read(), ctrl<reprintReceiptListCtrl>().selected.length]).toEqual([reason, 1]);
});
