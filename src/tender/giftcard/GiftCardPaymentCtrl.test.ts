import { expect, test } from "vitest";
import { settled } from "../../../sandbox/devices/handClock";
import type { ReaderTurn } from "../../../sandbox/devices/readerTurn";
import { saleToPay } from "../../../sandbox/payment";
import { receive } from "../../../sandbox/sale";
import { callsTo, disturb } from "../../../sandbox/steer";
import { TICK } from "../../../sandbox/till";
import type { GiftCardPaymentCtrl } from "./GiftCardPaymentCtrl";

const CARD = "700100000000000000016";
type Sale = Awaited<ReturnType<typeof saleToPay>>;

/** Pays this part of the sale by a card whose number is typed. */
async function payTyped({ app, show }: Sale, value: number, cardNumber = CARD, cardPassword = "1234") {
  app.paymentService.start("GIFT_CARD", value);
  await show("calderine.giftcardpaymentmenu");
  const ctrl = await show<GiftCardPaymentCtrl>("calderine.giftcardtypedpayment");
  Object.assign(ctrl.auth, { cardNumber, cardPassword });
  // Taps twice, as impatient operators do.
  for (let taps = 0; taps < 2; taps++) void ctrl.payTyped();
  await settled();
}

test("a card pays, and the back office gets all that it wants to know", async () => {
  const sale = await saleToPay(150);
  const { world, cart, read, screen } = sale;
  await payTyped(sale, 150);
  expect(await read()).toEqual([]);
  await expect.poll(screen).toBe("paymentresult");
  expect([...cart.salePayments]).toEqual([
    {
      type: "SaleGiftCardPayment",
      installments: [],
      paymentSequence: 0,
      paymentCodeMethod: "GIFT_CARD",
      paymentValue: "150.00",
      paymentAuthorizationNSU: "1",
      cardNumber: CARD,
      customerPaymentVoucher: expect.stringMatching(/\nVALOR R\$ \d+,\d\d$/),
      paymentCodePlan: 2,
      providerName: "GIVEX",
    },
  ]);
  const terminal = { companyNumber: 1, storeNumber: "0012", terminalNumber: 7, cardTypeId: null };
  const [search] = await callsTo(world, "/giftcard/search");
  expect(search?.body).toEqual({ ...terminal, cardNumber: CARD, nsu: "000100" });
  const uid = /^[\da-f]{8}-[\da-f]{4}-4[\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/;
  const [auth, ...others] = await callsTo(world, "/giftcard/auth");
  expect(auth?.body).toEqual({
    ...terminal,
    amount: "150.00",
    cardNumber: CARD,
    securityCode: "1234",
    nsu: 100,
    contextUid: expect.stringMatching(uid),
  });
  expect(others).toEqual([]);
});

test.each([
  ["TODO", "1234", { password: "1234" }],
  ["PROMO", "", {}],
])("%s gets the password as it wants it", async (giftcard_service_provider, typed, secret) => {
  const sale = await saleToPay(80, { giftcard_service_provider });
  await payTyped(sale, 80, "52998224725", typed);
  await sale.read();
  expect(sale.paid()).toEqual(["80.00"]);
  const [auth] = await callsTo(sale.world, "/giftcard/auth");
  expect(auth?.body).toMatchObject(secret);
  expect(auth?.body).not.toHaveProperty("securityCode");
});

const HIGHER = "Você utilizará R$ 50,00, restando R$ 100,00 no saldo do cartão presente. Deseja prosseguir?";
const LOWER =
  "Saldo do cartão é R$ 20,00, inferior ao valor do pagamento.Deseja prosseguir com o saldo como parte do pagamento?";
test.each<[card: object, texts: string[], paid: string[], next: string, refused?: string]>([
  [{ balanceAvailable: 150, activated: false }, [HIGHER], ["50.00"], "paymentresult"],
  [{ balanceAvailable: 150 }, [HIGHER], [], "paymentmethods", "restando"],
  [{ balanceAvailable: "20.00" }, [LOWER], ["20.00"], "paymentmethods"],
  [{ balanceAvailable: 20 }, [LOWER], [], "paymentmethods", "inferior"],
  [{ balanceAvailable: 0 }, ["Cartão presente não está ativo"], [], "paymentmethods"],
  [{ activated: true }, ["Cartão presente já utilizado"], [], "paymentmethods"],
])("of 50 reais a card with %j: %j", async (giftCard, texts, paid, next, refused) => {
  const sale = await saleToPay(50);
  await disturb(sale.world, { path: "/v1/giftcard/search", status: 200, body: { giftCard } });
  await payTyped(sale, 50);
  expect(await sale.read(refused)).toEqual(texts);
  await expect.poll(sale.screen).toBe(next);
  expect(sale.paid()).toEqual(paid);
});

test("a card pays again as soon as its payment was cancelled", async () => {
  const sale = await saleToPay(200);
  await payTyped(sale, 150);
  await sale.read();
  await sale.app.paymentService.cancel(false);
  await payTyped(sale, 150);
  expect(await sale.read()).toEqual([]);
  expect(sale.books()).toEqual(["150 authorise,undo", "150 authorise"]);
});

test("three cards pay a sale to the last cent", async () => {
  const sale = await saleToPay(100);
  for (const balanceAvailable of [33.33, 33.33, 33.34]) {
    await disturb(sale.world, {
      path: "/v1/giftcard/search",
      status: 200,
      body: { giftCard: { balanceAvailable } },
    });
    await payTyped(sale, balanceAvailable);
    await sale.read();
  }
  await expect.poll(sale.screen).toBe("paymentresult");
  expect(sale.paid()).toHaveLength(3);
});

const FAILED = "Operação TEF não realizada.";
const UNDONE = "Pagamentos existentes foram desfeitos.";
const NO_ANSWER = "Erro de comunicação com o Servidor.";
const refusal = (body: object) => ({ status: 200 as const, body });
test.each<
  [
    string,
    provider: string,
    fault: object,
    texts: string[],
    next: string,
    isUndone: boolean,
    books: string[],
    paidBefore?: string,
  ]
>([
  [
    "refused with a reason",
    "GIVEX",
    refusal({ message: "Bloqueado" }),
    ["Bloqueado"],
    "paymentmethods",
    false,
    [],
  ],
  ["refused without one", "GIVEX", refusal({ responseCode: "99" }), [], "paymentmethods", false, []],
  [
    "refused where even that is undone",
    "PROMO",
    refusal({ responseCode: "00" }),
    [],
    "paymentmethods",
    true,
    [],
  ],
  ["refused without a word", "PROMO", refusal({}), [], "paymentmethods", true, []],
  [
    "answered with nothing",
    "GIVEX",
    { status: 200 },
    ["Erro ao autorizar pagamento!", FAILED, UNDONE],
    "cart",
    true,
    [],
  ],
  ["failing", "GIVEX", { status: 500 }, ["Erro ao autorizar pagamento!", FAILED, UNDONE], "cart", true, []],
  [
    "whose provider is silent",
    "GIVEX",
    { status: 408 },
    ["Erro ao autorizar pagamento!", FAILED, UNDONE],
    "cart",
    true,
    [],
  ],
  [
    "silent",
    "GIVEX",
    { drop: "answer", times: 5 },
    [NO_ANSWER, FAILED, UNDONE],
    "cart",
    true,
    ["150 authorise,authorise,authorise,authorise,authorise,undo"],
  ],
  [
    "silent beside a credit that nobody can give back",
    "GIVEX",
    { drop: "answer", times: 5 },
    [NO_ANSWER, FAILED],
    "paymentmethods",
    true,
    ["150 authorise,authorise,authorise,authorise,authorise,undo"],
    "VOUCHER_ASSURANT",
  ],
  [
    "heard at the second try",
    "GIVEX",
    { drop: "answer" },
    [],
    "paymentresult",
    false,
    ["150 authorise,authorise"],
  ],
])(
  "a card %s",
  async (_what, giftcard_service_provider, fault, texts, next, isUndone, booked, before = "CASH") => {
    const sale = await saleToPay(200, { giftcard_service_provider });
    const { world, app, books, read, screen } = sale;
    receive(app, 50, { paymentCodeMethod: before });
    await disturb(world, { path: "/v1/giftcard/auth", ...fault });
    await payTyped(sale, 150);
    expect(await read()).toEqual(texts);
    await world.clock.advance(TICK);
    await expect.poll(screen).toBe(next);
    expect(books()).toEqual(booked);
    const calls = await callsTo(world, "/giftcard/undo");
    expect(calls.length > 0).toBe(isUndone);
    for (const { body } of calls) expect(body).not.toHaveProperty("amount");
  },
);

test.each<[string, play: (turn: ReaderTurn) => void, texts: string[], next: string, secret?: object]>([
  [
    "pays without a password",
    (turn) => turn.finish({ Trilha2: "8800110000000025=291" }),
    [],
    "paymentresult",
    {},
  ],
  [
    "pays once its password was asked",
    (turn) => turn.finish({ Trilha2: "6370950000000033=291" }),
    [],
    "paymentresult",
    { securityCode: "1234" },
  ],
  [
    "can't be read",
    (turn) => turn.finish({}),
    ["Erro ao obter dados do cartão. Retorno do pinpad inválido."],
    "paymentmethods",
  ],
  ["is refused by the reader", (turn) => turn.refuse("CARTAO INVALIDO"), ["CARTAO INVALIDO", UNDONE], "cart"],
])("a card that %s", async (_what, play, texts, next, secret) => {
  const sale = await saleToPay(100);
  const { world, app, screen, show } = sale;
  world.tef.plays.push(async (turn) => play(turn));
  receive(app, 40);
  app.paymentService.start("GIFT_CARD", 60);
  const { dialogue } = await show<GiftCardPaymentCtrl>("calderine.giftcardpayment", { thruTrail: true });
  await world.clock.advance(1000);
  expect(dialogue.question?.field?.label).toBe(
    secret && "securityCode" in secret ? "Senha do Cartão" : undefined,
  );
  dialogue.question?.answer("1234");
  expect(await sale.read()).toEqual(texts);
  await expect.poll(screen).toBe(next);
  const [auth] = await callsTo(world, "/giftcard/auth");
  const { password, securityCode } = (auth?.body ?? {}) as Record<string, string>;
  expect({ password, securityCode }).toEqual({ password: undefined, securityCode: undefined, ...secret });
});

test("a reader that falls silent can be left, and the payment with it", async () => {
  const { world, app, screen, show } = await saleToPay(100);
  world.tef.plays.push(() => new Promise(() => {}));
  app.paymentService.start("GIFT_CARD", 100);
  const { dialogue } = await show<GiftCardPaymentCtrl>("calderine.giftcardpayment", { thruTrail: true });
  expect(dialogue.isSilent).toBe(false);
  await world.clock.advance(70_000);
  expect(dialogue.isSilent).toBe(true);
  void dialogue.cancel();
  await world.clock.advance(31_000);
  await expect.poll(screen).toBe("paymentmethods");
});
