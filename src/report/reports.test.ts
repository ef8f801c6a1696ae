import { expect, test } from "vitest";
import { finishedSales } from "../../sandbox/backOffice/sales";
import { settled } from "../../sandbox/devices/handClock";
import { Dice } from "../../sandbox/dice";
import { popupOf, tap } from "../../sandbox/operator";
import { product, receive, signedIn } from "../../sandbox/sale";
import { callsTo, disturb } from "../../sandbox/steer";
import { World } from "../../sandbox/world";
import type { App } from "../app";
import { saleToClose } from "../fiscal/closing/sale";
import type { ReceiptMail } from "../fiscal/ReceiptMail";
import { MathUtils } from "../foundation/MathUtils";
import { formatMoney } from "../foundation/money";
import type { Window } from "../shell/Popups";
import type { ScreenName } from "../shell/states";
import { groupsBy, sumSaleValues, sumValues } from "./groups";
import type { ReportDetailsCtrl } from "./ReportDetailsCtrl";
import type { ReportResultCtrl } from "./ReportResultCtrl";
import type { ReportSearchCtrl } from "./ReportSearchCtrl";
import type { SaleSummary } from "./ReportService";
import type { ReportsCtrl } from "./ReportsCtrl";
import { allReports } from "./reports";

const HOUR = 60 * 60 * 1000;
const shown = <Ctrl>(app: App) => app.screens.current?.ctrl as Ctrl;
const read = (app: App) => `${popupOf(app).request.message}`;

async function openSearch(name: string, world = new World()) {
  await signedIn(world);
  const { app } = world;
  const { search } = allReports.find((report) => report.name === name) ?? {};
  await app.screens.go(search as ScreenName);
  return { app, ctrl: shown<ReportSearchCtrl>(app), world };
}

test("a sale at 22:30 stands on its own day with what it cost, whatever the customer handed over", async () => {
  const world = await signedIn();
  const { app } = world;
  const { cartService, closingService } = app;
  world.clock.sleep(8.5 * HOUR);
  cartService.addItem(product({ unitValue: 33.33, quantitySold: 3 }));
  cartService.addItem(product({ productCode: "1002", unitValue: 0.1 }));
  receive(app, 60.04);
  receive(app, 40.05);
  cartService.cart.cashChange = 59.95;
  expect(await closingService.close("sale", saleToClose(app))).toBe("done");

  const takenOn = async (day: string) => {
    await app.screens.go("calderine.consolidatedstoresalessearch");
    const search = shown<ReportSearchCtrl>(app);
    search.initialDate.digits = day;
    await search.search();
    return sumSaleValues(shown<ReportResultCtrl>(app).params?.saleSummaries ?? []);
  };
  expect(await takenOn("10032027")).toBe(100.09);
  void takenOn("11032027");
  await settled();
  expect(read(app)).toBe("Nenhuma informação encontrada!");
});

test("when the shop sells beyond midnight, reports, receipts and the drawer agree to the cent on both days", async () => {
  const { app, clock } = await signedIn();
  const { cartService, closingService, reportService, reprintService, userService } = app;
  const dice = new Dice();
  const sold: { day: number; total: number; cash: number }[] = [];
  for (; sold.length < 26; clock.sleep(HOUR / 2)) {
    cartService.initCart();
    cartService.addItem(product({ unitValue: (1 + dice.random(30_000)) / 100, quantitySold: 3 }));
    cartService.replaceDiscount({ source: "COUPON", type: "PERCENT", value: dice.random(20) });
    const total = cartService.cart.totalValue;
    const cash = MathUtils.round(total / 3);
    receive(app, cash);
    receive(app, MathUtils.subtract(total, cash), { paymentCodeMethod: "DEBIT" });
    expect(await closingService.close("sale", saleToClose(app))).toBe("done");
    sold.push({ day: clock.now().getDate(), total, cash });
  }

  const sum = (amounts: number[]) => amounts.reduce((total, amount) => MathUtils.add(total, amount), 0);
  for (const day of [10, 11]) {
    const { saleSummaries = [] } = await reportService.consolidatedsales(new Date(2027, 2, day), 2);
    const ofDay = sold.filter((sale) => sale.day === day);
    expect(MathUtils.round(sumSaleValues(saleSummaries))).toBe(sum(ofDay.map(({ total }) => total)));
  }
  const { receipts = [] } = await reprintService.searchLastTransactions("0012", 7);
  expect(receipts.map(({ totalValue }) => totalValue)).toEqual(
    sold
      .slice(-receipts.length)
      .map(({ total }) => total)
      .reverse(),
  );
  const { balances } = await userService.getBalanceStore();
  const inDrawer = sold.filter(({ day }) => day === 11).map(({ cash }) => cash);
  expect(balances[0]?.balance).toBe(sum([352.4, ...inDrawer]));
});

test("a report of weeks adds up to the cent with the receipts of every sale in it", async () => {
  const { app, ctrl, world } = await openSearch("STORE_SALES");
  ctrl.initialDate.digits = "01022027";
  await ctrl.search();
  const { saleSummaries } = shown<ReportResultCtrl>(app).params;
  const sold = finishedSales(world.backOffice).filter(({ storeNumber }) => storeNumber === "0012");
  const total = sold.reduce((sum, { sale }) => MathUtils.add(sum, sale.totalValue), 0);
  expect(sold.length).toBeGreaterThan(100);
  expect(sumValues(saleSummaries)).toBeCloseTo(total, 5);

  await shown<ReportResultCtrl>(app).showDetails();
  const { cards } = shown<ReportDetailsCtrl>(app);
  expect(sumValues(cards.flat())).toBeCloseTo(total, 5);
  await shown<ReportDetailsCtrl>(app).goBack();
  expect(shown<ReportResultCtrl>(app).params.saleSummaries).toBe(saleSummaries);
});

const today = "2027-03-10T00:00:00-03:00";
const oneDay = { initialDate: today, finalDate: today };
const period = { initialDate: "2027-03-01T00:00:00-03:00", finalDate: today };

test.each<[name: string, path: string, body: object, fill?: (ctrl: ReportSearchCtrl) => unknown]>([
  ["MY_SALES", "/operator", { ...period, operatorCodes: ["1001"], terminalTypes: null }],
  [
    "MY_SALES",
    "/operator",
    { finalDate: today, operatorCodes: ["1001"], terminalTypes: ["PDV"] },
    (ctrl) => {
      ctrl.initialDate.digits = "0103";
      ctrl.terminalType = "PDV";
    },
  ],
  ["STORE_SALES", "/store", { ...period, operatorCodes: null, terminalTypes: null }],
  [
    "STORE_SALES",
    "/store",
    { ...period, operatorCodes: [], terminalTypes: null },
    ({ choice }) => choice?.toggle(),
  ],
  ["CONSOLIDATED_STORE_SALES", "/store/consolidated", { ...oneDay, receiptVersion: 2 }],
  [
    "CONSOLIDATED_STORE_SALES_BY_STORE",
    "/store/consolidated/analytical",
    { ...oneDay, receiptVersion: 3, terminalNumbers: null },
  ],
  [
    "CONSOLIDATED_STORE_SALES_BY_STORE",
    "/store/consolidated/analytical",
    { ...oneDay, receiptVersion: 3, terminalNumbers: [9] },
    async ({ choice }) => {
      await choice?.toggle();
      Object.assign(choice?.entries[2] ?? {}, { selected: true });
      await choice?.toggle();
      await choice?.toggle();
    },
  ],
  [
    "CONSOLIDATED_STORE_SALES_BY_TERMINAL",
    "/store/consolidated/analytical",
    { ...oneDay, receiptVersion: 4 },
  ],
])("%s asks %s for %j", async (name, path, body, fill) => {
  const { ctrl, world } = await openSearch(name);
  if (ctrl.report.isOfPeriod) ctrl.initialDate.digits = "01032027";
  await fill?.(ctrl);
  void ctrl.search();
  const [call] = await callsTo(world, `/v1/reports/sales${path}`);
  expect(call?.body).toEqual({
    companyNumber: 1,
    storeNumber: "0012",
    terminalNumber: 7,
    operatorCode: "1001",
    appInfo: { name: "Nerva Tolmo", version: expect.any(String) },
    ...body,
  });
  const lists = [...(await callsTo(world, "/users/list")), ...(await callsTo(world, "/devices/list"))];
  expect(lists.length).toBe(fill && ctrl.choice ? 1 : 0);
});

test.each([
  [{ status: 500 as const, body: { message: "Em manutenção." } }, false, "Em manutenção."],
  [{ status: 200 as const, body: { users: [] } }, true, "Nenhuma informação encontrada!"],
  [{ status: 200 as const, body: { users: null } }, true, "Nenhuma informação encontrada!"],
  [{ status: 200 as const, body: null }, true, "Nenhuma informação encontrada!"],
])("without operators to choose from (%j) the choice is on: %s", async (fault, isOn, reason) => {
  const { app, ctrl, world } = await openSearch("STORE_SALES");
  await disturb(world, { path: "/v1/users/list", ...fault });
  await ctrl.choice?.toggle();
  expect([ctrl.choice?.isOn, read(app)]).toEqual([isOn, reason]);
});

test("an empty answer is a report without lines", async () => {
  const { app, ctrl, world } = await openSearch("MY_SALES");
  await disturb(world, { path: "/v1/reports/sales/operator", status: 200, body: null });
  await ctrl.search();
  expect(read(app)).toBe("Nenhuma informação encontrada!");
});

test.each([
  ["CONSOLIDATED_STORE_SALES", "10032027", true],
  ["CONSOLIDATED_STORE_SALES", "11032027", false],
  ["CONSOLIDATED_STORE_SALES", "31022027", false],
  ["CONSOLIDATED_STORE_SALES", "", true],
  ["STORE_SALES", "11032027", true],
  ["STORE_SALES", "00012027", false],
])("%s of %s can be asked for: %s", async (name, digits, isPossible) => {
  const { ctrl } = await openSearch(name);
  ctrl.initialDate.digits = digits;
  expect(ctrl.canSearch).toBe(isPossible);
});

test.each([
  ["supervisor", "MY_SALES", true, ["Minhas Vendas"]],
  ["supervisor", "STORE_SALES; MY_SALES", true, ["Minhas Vendas", "Vendas Loja"]],
  ["operador", "STORE_SALES;CONSOLIDATED_STORE_SALES", true, []],
  ["supervisor", "STORE_SALES;MY_SALES;CONSOLIDATED_STORE_SALES_BY_STORE", false, ["Minhas Vendas"]],
])("%s finds of %s, where he may authorise himself: %s, %j", async (user, reports, self, expected) => {
  const { app } = await signedIn();
  await app.userService.login(user, "1234");
  Object.assign(app.configService.config.business, { available_reports: reports, self_authorizer: self });
  app.configService.updateAppSettings();
  await app.screens.go("calderine.reports");
  expect(shown<ReportsCtrl>(app).reports.map(({ label }) => label)).toEqual(expected);
});

test("cards stand in the order of numbers and days; a day is that of the shop", () => {
  const line = (terminalNumber: number, date: string) => ({
    paymentMethodCode: 1,
    paymentMethodDescription: "Dinheiro",
    paymentValue: 1,
    sale: true,
    terminalNumber,
    date,
  });
  const lines: SaleSummary[] = [
    line(10, "2027-03-10"),
    line(9, "2027-03-11T01:30:00Z"),
    line(9, "2027-03-09"),
    line(9, "2027-03-10"),
    line(11, "?"),
  ];
  const cards = groupsBy(lines, "terminalNumber").flatMap((group) => groupsBy(group, "date"));
  expect(cards.map((card) => card.map((each) => lines.indexOf(each)))).toEqual([[2], [1, 3], [0], [4]]);
});

test("the report of a day is printed, and mailed as a PDF", async () => {
  const { app, ctrl, world } = await openSearch("CONSOLIDATED_STORE_SALES");
  ctrl.initialDate.digits = "09032027";
  await ctrl.search();
  await shown<ReportResultCtrl>(app).showDetails();
  const details = shown<ReportDetailsCtrl>(app);
  world.backOffice.data.printers = world.backOffice.data.printers.filter(({ id }) => id === "P2");
  void details.print();
  await settled();
  expect(read(app)).toBe("Documento impresso na impressora Escritório");
  await tap(app, "OK");
  const sheet = details.params.printContents?.find(({ paperType }) => paperType === "A_SERIES");
  expect(world.backOffice.data.papers).toMatchObject([{ title: "Doc", content: sheet?.text }]);
  const roll = Buffer.from(details.params.printContents?.[0]?.text ?? "", "base64").toString();
  const total = formatMoney(sumSaleValues(details.params.saleSummaries)).replace(/^\D+/, "");
  expect(/Total vendas +(.+)/.exec(roll)?.[1]).toBe(total);
  expect(roll).toContain("OUTROS");

  details.sendMail();
  const [window] = app.popups.layers as Window[];
  const mail = window?.ctrl as ReceiptMail;
  mail.entry.choose("gerente@example.com");
  void mail.send();
  await settled();
  await tap(app, "OK");
  expect(app.popups.layers).toEqual([]);
  const [call] = await callsTo(world, "/v1/email/send");
  const attachment = {
    content: details.params.pdf,
    mimeType: "application/pdf",
    fileName: "Movimento da loja.pdf",
  };
  expect(call?.body).toEqual({
    type: "report",
    subject: "Relatório Consolidado da Loja",
    attachmentContent: [attachment],
    destinations: ["gerente@example.com"],
  });
});
