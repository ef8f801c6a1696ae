import { expect, test } from "vitest";
import { settled } from "../../../sandbox/devices/handClock";
import { tap } from "../../../sandbox/operator";
import { saleToPay } from "../../../sandbox/payment";
import { callsTo, disturb } from "../../../sandbox/steer";
import type { Business } from "../../foundation/Business";
import type { PasswordGiftCardPaymentCtrl } from "./PasswordGiftCardPaymentCtrl";

const CARD = "700100000000000000016";

/** Opens a sale that is to be paid by a card before the camera. */
async function open(value = 150, business: Partial<Business> = {}) {
  const sale = await saleToPay(value, business);
  sale.app.paymentService.start("GIFT_CARD", value);
  await sale.show("calderine.scannedgiftcardpayment");
  return {
    ...sale,
    async scan(code = CARD) {
      sale.world.camera.read(code);
      await settled();
    },
    async typePassword(password = "1234") {
      await expect.poll(sale.screen).toBe("passwordgiftcardpayment");
      const ctrl = sale.app.screens.current?.ctrl as PasswordGiftCardPaymentCtrl;
      ctrl.password = password;
      for (let taps = 0; taps < 2; taps++) void ctrl.authorise();
      await settled();
    },
  };
}

test.each([
  ["0700100000000000000016", CARD],
  ["0700100000000000016", "0700100000000000016"],
  ["1700100000000000000016", "1700100000000000000016"],
])("the code %s is that of card %s", async (code, cardNumber) => {
  const { world, scan } = await open();
  await scan(code);
  expect((await callsTo(world, "/giftcard/search"))[0]?.body).toMatchObject({ cardNumber });
});

const LOWER =
  "Saldo do cartão é R$ 20,00 inferior ao valor do pagamento. Deseja prosseguir com o saldo como parte do pagamento?";
test.each<[object | null, string]>([
  [null, "Cartão presente não retornado"],
  [{ balanceAvailable: 150, activated: false }, "Cartão presente não está ativo"],
  [{ balanceAvailable: -1, activated: true }, "Cartão presente já utilizado"],
  [{ balanceAvailable: 20, activated: true }, LOWER],
])("after %j the camera reads on", async (giftCard, text) => {
  const { world, app, scan, read, screen } = await open();
  await disturb(world, { path: "/v1/giftcard/search", status: 200, body: { giftCard } });
  await scan();
  expect(world.camera.options).toBeUndefined();
  expect(await read("inferior")).toEqual([text]);
  expect([screen(), app.paymentService.currentPayment?.paymentValue]).toEqual([
    "scannedgiftcardpayment",
    150,
  ]);
  await world.clock.advance(10_000);
  await scan();
  await expect.poll(screen).toBe("passwordgiftcardpayment");
});

const REFUSED = "Não foi possível autorizar o Cartão Presente";
test.each<[string, fault: object, texts: string[], isSameAttempt: boolean, books: string[]]>([
  [
    "refused",
    { status: 200, body: { responseCode: "51", message: "Senha" } },
    [REFUSED],
    true,
    ["150 authorise"],
  ],
  ["refused without a word", { status: 200, body: { responseCode: "51" } }, [], true, ["150 authorise"]],
  [
    "not possible now",
    { status: 503, body: { message: "Em manutenção" } },
    ["Em manutenção"],
    false,
    ["150 authorise"],
  ],
  [
    "not answered",
    { drop: "answer", times: 5 },
    ["Erro de comunicação com o Servidor."],
    false,
    ["150 authorise,authorise,authorise,authorise,authorise,undo", "150 authorise"],
  ],
])("a payment that was %s can be tried again", async (_what, fault, texts, isSameAttempt, booked) => {
  const { world, scan, read, screen, typePassword, books } = await open();
  await scan();
  await disturb(world, { path: "/v1/giftcard/auth", ...fault });
  await typePassword();
  expect(await read()).toEqual(texts);
  await world.clock.advance(10_000);
  await typePassword();
  await expect.poll(screen).toBe("paymentresult");
  expect(books()).toEqual(booked);
  const attempts = (await callsTo(world, "/giftcard/auth")).map(({ body }) => body as { contextUid: string });
  expect(attempts.at(-1)?.contextUid === attempts[0]?.contextUid).toBe(isSameAttempt);
});

test("after a wrong password the right one pays, and is not undone with the other", async () => {
  const { app, books, scan, typePassword, world } = await open(150, { giftcard_service_provider: "PROMO" });
  await scan();
  await typePassword("9999");
  await tap(app, "OK");
  await typePassword();
  await world.clock.advance(20_000);
  expect(books()).toEqual(["150 authorise"]);
});
