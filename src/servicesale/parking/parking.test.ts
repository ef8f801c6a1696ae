import { expect, test } from "vitest";
import { settled } from "../../../sandbox/devices/handClock";
import { popupOf, tap } from "../../../sandbox/operator";
import { saleToPay } from "../../../sandbox/payment";
import { receive } from "../../../sandbox/sale";
import { callsTo, disturb } from "../../../sandbox/steer";
import type { PaymentresultCtrl } from "../../fiscal/PaymentresultCtrl";
import type { Business } from "../../foundation/Business";
import type { ParkingTicketCtrl } from "./ParkingTicketCtrl";
import type { ParkingTicketResultCtrl } from "./ParkingTicketResultCtrl";

const TICKET = "E1002003001";
const PATH = "/v1/parking/authorize/exit";

/** Opens the result of a paid sale of a hundred reais, with its receipt. */
async function finishedSale(business: Partial<Business> = {}) {
  const shop = await saleToPay(100, { enable_parking_service: true, parking_sale_value: 100, ...business });
  const { app, world } = shop;
  Reflect.deleteProperty(app.closingService, "close");
  receive(app, 100);
  await app.screens.go("calderine.paymentresult");
  const ctrl = <Ctrl>() => app.screens.current?.ctrl as Ctrl;
  await expect.poll(() => ctrl<PaymentresultCtrl>().isReady).toBe(true);
  await settled();
  const authorised = async () =>
    (await callsTo(world, PATH)).map(({ body }) => body as Record<string, unknown>);
  return { ...shop, authorised, ctrl };
}

/** Opens the same sale, and then the screen that reads the first ticket. */
async function toTicket(business: Partial<Business>) {
  const shop = await finishedSale(business);
  if (!business.enable_parking_onload) void shop.ctrl<PaymentresultCtrl>().doParkingAuthorizeExit();
  await tap(shop.app, "OK");
  await expect.poll(shop.screen).toMatch(/-parking-ticket$/);
  return shop;
}

test.each([
  [true, 100, true],
  [true, 100.01, false],
  [false, 0, false],
])("on: %s, from %d reais: a sale of a hundred earns it: %s", async (isOn, parking_sale_value, isOffered) => {
  const { app, ctrl } = await finishedSale({ enable_parking_service: isOn, parking_sale_value });
  const result = ctrl<PaymentresultCtrl>();
  expect(result.offersParking).toBe(isOffered);
  void result.doParkingAuthorizeExit();
  expect(app.popups.layers).toHaveLength(isOffered ? 1 : 0);
});

test("a ticket that is read brings its receipt to those of the sale, and is the only one", async () => {
  const { app, authorised, ctrl, read, screen, world } = await toTicket({
    enable_parking_onload: true,
    parking_provider: "PARE",
  });
  expect(screen()).toBe("camera-parking-ticket");
  world.camera.read("OUTRO$07");
  expect(await read()).toEqual(["Ticket não encontrado."]);
  await disturb(world, { path: PATH, status: 200, body: { message: "Ticket vencido.", authStatus: null } });
  world.camera.read(TICKET);
  expect(await read()).toEqual(["Ticket vencido."]);
  world.camera.read(`${TICKET}$07`);
  expect(await read()).toEqual(["Saída autorizada. Boa viagem!"]);
  await expect.poll(screen).toBe("parking-ticket-result");
  const request = (await authorised()).at(-1);
  const { nsu } = app.cartService.cart;
  expect(request).toMatchObject({ ticketNumber: TICKET, saleValue: 100, saleNsu: nsu, printReceipt: true });
  expect(request?.saleDate).toMatch(/^\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d\.\d{3}Z$/);

  await ctrl<ParkingTicketResultCtrl>().goBack();
  await settled();
  const result = ctrl<PaymentresultCtrl>();
  expect(result.documents.map(({ printContents }) => printContents[0]?.title)).toEqual([
    "DANFE NFC-e",
    "Estacionamento",
  ]);
  void result.doParkingAuthorizeExit();
  expect(popupOf(app).request.title).toBe("Ticket de estacionamento já validado!");
  expect(world.backOffice.data.sales).toHaveLength(1);
});

test("a scanner reads tickets too; without an answer the same one is asked for again, under new numbers", async () => {
  const { app, authorised, read, screen, world } = await toTicket({ barcode_scanning_method: "SCANNER" });
  expect(screen()).toBe("scanner-parking-ticket");
  await disturb(world, { path: PATH, status: 500, times: 2 });
  const { nsuControll } = app.configService;
  const last = nsuControll.currentNSU();
  world.scanner.read(TICKET);
  expect(await read()).toEqual([
    ...Array(2).fill("Erro ao tentar autorizar saída do estacionamento, deseja tentar novamente?"),
    "Saída autorizada. Boa viagem!",
  ]);
  const numbers = (await authorised()).flatMap((request) => [
    request.authorizationNsu,
    request.authorizationResponseLogNsu,
    request.authorizationRequestLogNsu,
  ]);
  expect(numbers).toEqual(Array.from({ length: 9 }, (_, place) => last + place + 1));
});

test("a ticket can be typed, or left alone", async () => {
  const { authorised, ctrl, read, screen, show, world } = await finishedSale();
  const params = { prevState: "calderine.paymentresult", saleDocuments: ctrl<PaymentresultCtrl>().documents };
  const typed = () => show<ParkingTicketCtrl>("calderine.parking-ticket", params);
  const first = await typed();
  await first.confirm();
  expect(await authorised()).toEqual([]);
  await first.cancel();
  expect(ctrl<PaymentresultCtrl>().offersParking).toBe(true);

  const second = await typed();
  await disturb(world, { path: PATH, status: 200, body: { authStatus: "ALREADY_AUTHORIZED" } });
  second.ticketNumber = TICKET;
  void second.confirm();
  // An exit without a receipt has no screen to show it.
  await expect.poll(screen).toBe("paymentresult");
  expect(await read()).toEqual([]);
  expect(ctrl<PaymentresultCtrl>().documents).toHaveLength(1);
});
