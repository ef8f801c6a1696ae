import { expect, test, vi } from "vitest";
import { settled } from "../../../sandbox/devices/handClock";
import { ALARM_OFF, epcOf } from "../../../sandbox/devices/simulatedSled";
import { popupOf, tap } from "../../../sandbox/operator";
import { onHandheld, product, sell } from "../../../sandbox/sale";
import { callsTo, disturb } from "../../../sandbox/steer";
import { withHeader } from "../../capture/epc";
import type { LineSource } from "../../cart/CartItem";
import type { Transaction, TransactionItem } from "../Transaction";
import { openForAlarms } from "./openForAlarms";
import type { RFIDTagDeactivationCtrl } from "./RFIDTagDeactivationCtrl";

const [shirt, second, jeans, cap] = [epcOf("1001"), epcOf("1001", 2), epcOf("1002"), epcOf("1007")];
const off = (epc: string) => withHeader(epc, ALARM_OFF);
const LINKAGE = "/v1/transaction/rfid/linkage";

/** Makes a sale of these lines and opens it to switch off its alarms, with these tags near. */
async function open(lines: Partial<LineSource>[], near: string[]) {
  const world = await onHandheld();
  const { app, backOffice, clock, sled } = world;
  app.configService.config.business.enables_rfid_reading = true;
  const transaction = await sell(world, ...lines.map((line) => product(line)));
  sled.tags = near.map((epc) => ({ epc, near: true }));
  await app.screens.go("calderine.operations");
  await app.utilService.navigateForward("calderine.rfid-tag-deactivation", { transaction });
  await settled();
  const ctrl = app.screens.current?.ctrl as RFIDTagDeactivationCtrl;
  const read = async () => {
    sled.press();
    await clock.advance(500);
    sled.release();
  };
  const screen = () => app.screens.current?.state.name.replace("calderine.", "");
  const tags = () =>
    backOffice.data.sales[0]?.sale.fiscalItems.map((line) => [line.epcTag, line.epcTagAlarmDisabled]);
  const statuses = () => ctrl.items.map(({ epcTag }) => epcTag && ctrl.deactivationMap.get(epcTag));
  return { world, app, clock, ctrl, read, screen, sled, statuses, tags, transaction };
}

test("a sale that went out with live alarms is silenced at once, reported, and the next one begins", async () => {
  const lines = [{ epcTag: shirt }, { productCode: "1002", epcTag: off(jeans) }];
  const { app, clock, screen, sled, tags, transaction, world } = await open(lines, [shirt, jeans]);
  const { nsu } = app.cartService.cart;
  await clock.advance(300);
  expect(`${popupOf(app).request.message}`).toBe("Desativação de alarme executada com sucesso.");
  expect(sled.tags.map(({ epc }) => epc)).toEqual([off(shirt), jeans]);
  expect(tags()).toEqual([
    [shirt, true],
    [off(jeans), undefined],
  ]);
  const [call] = await callsTo(world, LINKAGE);
  const person = { code: app.userService.operatorCode(), name: app.userService.operatorName() };
  expect(call?.body).toMatchObject({
    transactionKey: {
      companyNumber: expect.anything(),
      storeNumber: "0012",
      nsu,
      date: expect.stringMatching(/Z$/),
    },
    sourceTransactionKey: transaction.key,
    operator: person,
    authorizer: person,
    fiscalItems: [{ epcTag: shirt, epcTagAlarmDisabled: true }],
    operation: "EPC_DEACTIVATION",
  });
  await tap(app, "OK");
  await expect.poll(screen).toBe("rfid-product-search");
  expect(app.cartService.cart.nsu).not.toBe(nsu);
});

test("goods without a tag get theirs in the sale's order, once; what is not of the sale is told", async () => {
  const lines = [{}, { epcTag: jeans, productCode: "1002" }, { unitValue: 20 }, { productCode: "1007" }];
  // The alarms of the jeans and the cap were switched off since the sale. A third shirt came back.
  const back = epcOf("1001", 3);
  const near = [off(jeans), back, shirt, epcOf("9999"), second, off(cap)];
  const { app, clock, ctrl, read, sled, statuses, tags } = await open(lines, near);
  expect([ctrl.session.reading, ctrl.missingEPC]).toEqual([true, true]);
  ctrl.transaction.returnedFiscalItems = [{ ...(ctrl.items[0] as TransactionItem), epcTag: off(back) }];
  await read();
  expect(ctrl.items.map(({ epcTag }) => epcTag)).toEqual([shirt, jeans, second, off(cap)]);
  expect(statuses()).toEqual(["", "", "", "OK"]);
  expect(popupOf(app).request.message).toBe(
    "Existem produtos não registrados no cupom. Estes produtos não serão desativados!",
  );
  await tap(app, "OK");
  expect([ctrl.session.reading, sled.reader]).toEqual([false, undefined]);

  void ctrl.startWriting();
  await clock.advance(1000);
  // The jeans answer only to their other header. The sled tries that one from the second time on.
  expect(statuses()).toEqual(["OK", "ERROR", "OK", "OK"]);
  void ctrl.startWriting();
  await clock.advance(500);
  expect(`${popupOf(app).request.message}`).toBe("Desativação de alarme executada com sucesso.");
  expect(tags()).toEqual([shirt, jeans, second, off(cap)].map((epc) => [epc, true]));
  expect(sled.tags.map(({ epc }) => epc)).toEqual([
    off(jeans),
    back,
    off(shirt),
    epcOf("9999"),
    off(second),
    off(cap),
  ]);
});

test("of two shirts in one line only one has a tag: the operator hears that the other may ring", async () => {
  const { app, clock, ctrl, read, screen, transaction } = await open([{ quantitySold: 2 }], [shirt, second]);
  await read();
  void ctrl.startWriting();
  await clock.advance(500);
  const told = 'Alarmes ainda ligados: <b>1</b>.<br>Desligue-os em "Desativação Avulsa - RFID".';
  expect(`${popupOf(app).request.message}`).toBe(told);
  await tap(app, "OK");
  await expect.poll(screen).toBe("rfid-product-search");
  const { key } = transaction;
  const found = await app.transactionSearchService.search({ transactionKey: key, provider: "HALVIX" });
  void openForAlarms(app, found.transaction as Transaction);
  await settled();
  expect(`${popupOf(app).request.message}`).toBe(told);
});

test("a report that fails is sent again, now or later, and the sale may be opened again meanwhile", async () => {
  const { app, clock, ctrl, screen, statuses, tags, transaction, world } = await open(
    [{ epcTag: shirt }],
    [shirt],
  );
  await disturb(world, { path: LINKAGE, times: 2, status: 503 });
  await clock.advance(300);
  expect(popupOf(app).request.message).toBe(
    "Falha ao integrar dados de desativação, deseja tentar novamente?",
  );
  await tap(app, "OK");
  await clock.advance(40_000);
  expect([screen(), app.popups.layers, statuses(), ctrl.isFinishing]).toEqual([
    "rfid-tag-deactivation",
    [],
    ["OK"],
    false,
  ]);
  expect(transaction.availableFiscalItems?.[0]?.epcTagAlarmDisabled).not.toBe(true);
  void ctrl.startWriting();
  await settled();
  expect(tags()).toEqual([[shirt, true]]);
  expect(await callsTo(world, LINKAGE)).toHaveLength(3);
});

test("whenever the sled is taken off, the operator can go on", async () => {
  const { app, clock, ctrl, read, sled, statuses } = await open([{}, { productCode: "1002" }], [shirt]);
  await read();
  sled.takeOff();
  expect([ctrl.session.reading, ctrl.missingEPC]).toEqual([false, true]);
  void ctrl.starMissingEPCCapture();
  await settled();
  expect(popupOf(app).request.message).toBe("Leitor RFID não conectado.");
  await tap(app, "OK");
  sled.putOn();
  sled.tags.push({ epc: jeans, near: true });
  await ctrl.starMissingEPCCapture();
  await read();

  void ctrl.startWriting();
  await clock.advance(250);
  sled.takeOff();
  await settled();
  expect([statuses(), ctrl.session.writing]).toEqual([["OK", ""], false]);
  void ctrl.startWriting();
  await settled();
  expect(popupOf(app).request.message).toBe("Leitor RFID não conectado.");
  await tap(app, "OK");
  sled.putOn();
  const asked = vi.spyOn(sled, "changeEPCHeader");
  void ctrl.startWriting();
  await clock.advance(500);
  expect([statuses(), asked.mock.lastCall?.[0]]).toEqual([["OK", "OK"], [off(jeans), jeans].join()]);
});
