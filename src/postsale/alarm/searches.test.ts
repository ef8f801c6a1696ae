import { beforeEach, expect, test } from "vitest";
import { settled } from "../../../sandbox/devices/handClock";
import { ALARM_OFF, epcOf } from "../../../sandbox/devices/simulatedSled";
import { popupOf, tap } from "../../../sandbox/operator";
import { onHandheld, product, sell } from "../../../sandbox/sale";
import { callsTo, disturb } from "../../../sandbox/steer";
import type { World } from "../../../sandbox/world";
import type { App } from "../../app";
import { withHeader } from "../../capture/epc";
import type { LineSource } from "../../cart/CartItem";
import type { ScreenName } from "../../shell/states";
import type { Transaction } from "../Transaction";
import type { RFIDDocumentTransactionListTagDeactivationCtrl } from "./RFIDDocumentTransactionListTagDeactivationCtrl";
import type { RFIDDocumentTransactionTagDeactivationCtrl } from "./RFIDDocumentTransactionTagDeactivationCtrl";
import type { RFIDScannedTransactionTagDeactivationCtrl } from "./RFIDScannedTransactionTagDeactivationCtrl";
import type { RFIDTypedTransactionTagDeactivationCtrl } from "./RFIDTypedTransactionTagDeactivationCtrl";

const MENU = "calderine.rfid-tag-deactivation-menu";
const ALARMS = "rfid-tag-deactivation";
const LIST = "/v1/transaction/search/list";
const NOTHING_LEFT = "Não há pendências de desativação de alarme.";
const [shirt, jeans] = [epcOf("1001"), epcOf("1002")];
const customer = { document: "11144477735", documentType: "CPF", name: "Cliente Exemplo" };

let world: World;
let app: App;
beforeEach(async () => {
  world = await onHandheld();
  app = world.app;
  app.configService.config.business.enables_rfid_reading = true;
  world.backOffice.data.past = [];
});

const screen = () => app.screens.current?.state.name.replace("calderine.", "");
const ctrlOf = <Ctrl>() => app.screens.current?.ctrl as Ctrl;
const opened = () => (app.screens.current?.params.transaction as Transaction | undefined)?.key.nsu;
const said = () => `${popupOf(app).request.message}`;

/** Opens one of the searches from the menu. */
async function open<Ctrl>(name: ScreenName): Promise<Ctrl> {
  await app.screens.go(MENU);
  await app.utilService.navigateForward(name as typeof MENU);
  await settled();
  return ctrlOf<Ctrl>();
}

async function sellTo(document: string, ...lines: Partial<LineSource>[]): Promise<Transaction> {
  app.cartService.changeCustomer({ ...customer, document });
  return sell(world, ...lines.map((line) => product(line)));
}

test("the sales of a customer are listed by day, then number; back leads to the field, not to the list again", async () => {
  const first = await sellTo(customer.document, { epcTag: shirt });
  const second = await sellTo(customer.document, { productCode: "1002" });
  const [yesterday] = world.backOffice.data.sales;
  if (yesterday) yesterday.date = new Date(yesterday.date.getTime() - 24 * 60 * 60 * 1000);
  const third = await sellTo(customer.document, { productCode: "1007" });
  app.cartService.changeCustomer(customer);
  await open("calderine.rfid-document-transaction-tag-deactivation");
  await expect.poll(screen).toBe("rfid-document-transaction-list-tag-deactivation");

  const { sales } = ctrlOf<RFIDDocumentTransactionListTagDeactivationCtrl>();
  const shown = () => sales.shown.map(({ key }) => key.nsu);
  expect(shown()).toEqual([second.key.nsu, third.key.nsu, first.key.nsu]);
  sales.filter("100[12]");
  expect(shown()).toEqual([second.key.nsu, first.key.nsu]);
  sales.filter("100[");
  expect(shown()).toHaveLength(2);
  sales.filter("");
  expect(shown()).toHaveLength(3);

  await app.utilService.navigateBack();
  await settled();
  expect([screen(), app.popups.layers]).toEqual(["rfid-document-transaction-tag-deactivation", []]);
});

test("whoever is unknown may have bought something; with one back end down the other's sales are there", async () => {
  const { key } = await sellTo("52998224725", { epcTag: shirt });
  await disturb(world, { path: "/v1/customer/list", status: 500 });
  const ctrl = await open<RFIDDocumentTransactionTagDeactivationCtrl>(
    "calderine.rfid-document-transaction-tag-deactivation",
  );
  ctrl.document.text = "52998224725";
  const search = () => {
    void ctrl.search();
    return settled();
  };
  await disturb(world, { path: LIST, times: 2, status: 503 });
  await search();
  expect(said()).toBe("Nenhuma transação encontrada.");
  await tap(app, "OK");
  await disturb(world, { path: "/v1/customer/list", status: 200, body: { items: [] } });
  await search();
  expect(said()).toBe("Usuário não encontrado.");
  await tap(app, "OK");

  await search();
  await expect.poll(screen).toBe("rfid-document-transaction-list-tag-deactivation");
  const list = ctrlOf<RFIDDocumentTransactionListTagDeactivationCtrl>();
  await list.choose(list.sales.shown[0] as Transaction);
  expect([screen(), opened()]).toEqual([ALARMS, key.nsu]);
  expect((await callsTo(world, LIST)).at(-1)?.body).toEqual({
    customer: { document: "52998224725" },
    daysToSearch: 90,
    provider: "PRAXO",
  });
});

test("a tag finds the newest sale that has it, whichever header it has now; a tag without a sale is reported", async () => {
  await sellTo(customer.document, { epcTag: shirt });
  world.clock.sleep(60_000);
  const { key } = await sellTo(customer.document, { epcTag: withHeader(shirt, ALARM_OFF) }, {});
  await open("calderine.rfid-epc-transaction-tag-deactivation");
  const press = async (epc: string) => {
    world.sled.tags = [{ epc, near: true }];
    world.sled.press();
    await world.clock.advance(1000);
  };
  await press(jeans);
  expect([said(), app.popups.layers.length]).toEqual([
    `Nenhuma transação foi encontrada para EPC: ${jeans}.`,
    1,
  ]);
  await tap(app, "OK");
  await world.clock.advance(1000);
  expect(app.popups.layers).toEqual([]);
  world.sled.release();
  await press(shirt);
  world.sled.release();
  await expect.poll(screen).toBe(ALARMS);
  expect(opened()).toBe(key.nsu);
});

test("a receipt is read by the sled, or typed", async () => {
  const { key } = await sellTo(customer.document, { epcTag: shirt });
  const scanned = "calderine.rfid-scanned-transaction-tag-deactivation";
  await open(scanned);
  world.sled.scan("7891000100103");
  await settled();
  expect(said()).toBe("Código de Barras não atende aos parâmetros dessa funcionalidade.");
  await tap(app, "OK");
  world.sled.scan(`001210032027007${`${key.nsu}`.padStart(7, "0")}`);
  await expect.poll(screen).toBe(ALARMS);

  await app.utilService.navigateBack();
  await ctrlOf<RFIDScannedTransactionTagDeactivationCtrl>().type();
  const { form } = ctrlOf<RFIDTypedTransactionTagDeactivationCtrl>();
  const type = async (nsu: unknown) => {
    Object.assign(form, { nsu: `${nsu}`, day: "2027-03-10", storeNumber: "12", terminal: "7" });
    form.search();
    await settled();
  };
  await type(999);
  expect(said()).toBe("Venda não encontrada.");
  await tap(app, "OK");
  await type(key.nsu);
  await expect.poll(screen).toBe(ALARMS);
  expect(opened()).toBe(key.nsu);
});

test.each<[what: string, lines: Partial<LineSource>[], expected: string | undefined]>([
  [
    "silent tags",
    [{ epcTag: withHeader(shirt, ALARM_OFF) }, { epcTag: jeans, epcTagAlarmDisabled: true }],
    NOTHING_LEFT,
  ],
  ["a silent tag and goods without one", [{ epcTag: withHeader(shirt, ALARM_OFF) }, {}], undefined],
])("a sale with %s: %j is answered with %s", async (_what, lines, expected) => {
  await sellTo(customer.document, ...lines);
  app.cartService.changeCustomer(customer);
  await open("calderine.rfid-document-transaction-tag-deactivation");
  const list = ctrlOf<RFIDDocumentTransactionListTagDeactivationCtrl>();
  void list.choose(list.sales.shown[0] as Transaction);
  await settled();
  if (expected) expect(said()).toBe(expected);
  else expect(screen()).toBe(ALARMS);
});

test.each([
  ["epc", "Não foi possível conectar ao leitor RFID. [-32]", "rfid-tag-deactivation-menu"],
  ["scanned", "Leitor não conectado.", "operations"],
])("without a sled the search by %s tells it and leads back", async (way, message, back) => {
  world.sled.takeOff();
  await open(`calderine.rfid-${way}-transaction-tag-deactivation` as ScreenName);
  expect(said()).toBe(message);
  await tap(app, "OK");
  await expect.poll(screen).toBe(back);
});
