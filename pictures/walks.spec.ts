import type { ScreenName } from "../src/shell/states";
import { test, type Walker } from "./Walker";

const CUSTOMER = "52998224725";
const byPlan = { "payment-plan-enabled": true };
const byTags = { "enables-rfid-reading": true, "enables-exchange-rfid-reading": true };

/** A known customer pays for a pair of trousers. */
async function pay(walker: Walker, method: string, settings: Record<string, unknown> = {}): Promise<void> {
  await walker.signIn(settings);
  await walker.fillCart("1002");
  await walker.identify();
  await walker.tap("Carrinho", "Pagar", method);
  await walker.agree();
}

async function sell(walker: Walker, ...codes: string[]): Promise<void> {
  await walker.fillCart(...codes);
  await walker.tap("Pagar", "Débito", "Nova venda", "OK");
}

/** Sells a telephone with a warranty, in a store that sells warranties and has these settings besides. */
async function sellTelephone(walker: Walker, settings: Record<string, unknown> = {}): Promise<void> {
  await walker.signIn({
    "enable-additional-services": true,
    "item-multiplication-enabled": false,
    ...settings,
  });
  await walker.tap("Menu", "Consultar Produtos");
  await walker.type("Código", "4001", "Enter");
  await walker.tap("Adicionar ao carrinho");
  await walker.page.getByRole("dialog").getByRole("textbox").fill("490154203237518");
  await walker.tap("OK", "Confirmar", "Pagar", "Débito", "Nova venda", "OK");
}

/** Opens this operation for the last sale, found by the data on its receipt. */
async function bringBack(walker: Walker, operation: string): Promise<void> {
  await walker.tap("Menu", "Operações", operation);
  await walker.type(/^Código da Loja/, "0012");
  await walker.type(/^Data da Compra/, "10/03/2027");
  await walker.type(/^Número do PDV/, "7");
  await walker.type(/^Número do NSU/, "100");
  await walker.tap("SEGUIR");
}

/** Finds the last sale by its receipt on screens whose form has these labels. */
async function typeReceipt(walker: Walker): Promise<void> {
  await walker.type("NSU venda", "100");
  await walker.type("Data da Compra", "2027-03-10");
  await walker.type("Código da Loja", "0012");
  await walker.type("Número do PDV", "7");
  await walker.tap("Avançar");
}

async function startExchange(walker: Walker): Promise<void> {
  await walker.tap("Menu", "Operações", "Troca");
  await walker.type("CPF de quem recebe o vale troca", CUSTOMER);
  await walker.tap("SEGUIR");
}

async function exchange(walker: Walker, settings: Record<string, unknown> = {}): Promise<void> {
  await walker.signIn(settings);
  await startExchange(walker);
}

/** Takes the goods back for a voucher, and photographs the screen `end` while it waits for the answer of `path`. */
async function takeBack(walker: Walker, end: ScreenName, path: string): Promise<void> {
  await walker.tap(/informar o motivo/, "Defeito no produto", "OK");
  await walker.catch(end, `/v1/returns/${path}`, () => walker.tap("SEGUIR"));
}

async function findBills(walker: Walker, document: string): Promise<void> {
  await walker.signIn();
  await walker.tap("Menu", "Operações", "Pagamentos", "Buscar por CPF");
  await walker.type("CPF", document);
  await walker.tap("CONFIRMAR");
  await walker.agree();
}

/** Pulls the sled's trigger for a moment. */
async function readTags(walker: Walker): Promise<void> {
  await walker.page.getByText("Pressione o gatilho").waitFor();
  await walker.look();
  await walker.page.evaluate(() => {
    desk.sled.press();
    desk.sled.release();
  });
}

/**
 * Takes the tags out of the sled's reach: their alarms can't be switched any more, and the screen that does it stays
 * open.
 */
async function loseTags(walker: Walker): Promise<void> {
  await walker.page.evaluate(() => desk.sled.tags.splice(0));
}

test.describe("sale", () => {
  test("by an operator", async ({ walker }) => {
    await walker.signIn({}, "operador");
    await walker.read("1003");
    await walker.fillCart("1002");
    await walker.tap("Pagar", "Débito", "Nova venda");
  });

  test("products by name", async ({ walker }) => {
    await walker.signIn();
    await walker.tap("Menu", "Consultar Produtos");
    await walker.type("Descrição", "camis", "Enter");
  });

  test("by a scanner", ({ walker }) => walker.signIn({ "barcode-scanning-method": "SCANNER" }));

  test("by the sled's scanner", async ({ walker }) => {
    await walker.signIn({ ...byTags, "barcode-scanning-method": "SLED" });
    await walker.tap("Bipar/Digitar Itens");
  });

  test("by tags", async ({ walker }) => {
    await walker.signIn(byTags);
    await readTags(walker);
    await walker.tap("Carrinho", "Pagar");
    await loseTags(walker);
    await walker.tap("Dinheiro", "Finalizar");
  });

  test("for cash", async ({ walker, page }) => {
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.tap("Pagar");
    const cash = page.getByRole("button", { name: "Dinheiro" });
    await cash.waitFor();
    // Otherwise the payment is over before its screen can be photographed.
    await page.clock.pauseAt("2027-03-10T14:05:00-03:00");
    await cash.tap();
    await page.clock.runFor(100);
  });

  test("what the shop does not have", async ({ walker }) => {
    await walker.signIn();
    await walker.tap("Menu", "Consultar Produtos");
    await walker.type("Código", "4005", "Enter");
    await walker.tap("Showrooming");
    await walker.type("Informe o CEP", "13010070");
    await walker.tap("Confirmar", "Adicionar ao carrinho");
    await walker.identify();
    await walker.tap("Carrinho", "Selecionar opções de entrega", /expressa/, "Confirmar Dados do Cliente");
    await walker.type("Número*", "77");
    await walker.tap("Confirmar");
  });

  test("medicine", async ({ walker }) => {
    await walker.signIn({ "enable-prescription": true });
    await walker.tap("Menu", "Receitas");
  });
});

test.describe("discount", () => {
  test("by rule", async ({ walker }) => {
    await walker.signIn();
    await walker.fillCart("1003");
    await walker.tap("Opções de Tênis de corrida", "Descontos", "Negociação", "incluir");
  });

  test("on the whole sale", async ({ walker }) => {
    await walker.signIn({ "promotion-engine-enabled": true });
    await walker.fillCart("1002");
    await walker.tap("FINALIZAR", "Seguir sem aplicar desconto");
  });
});

test("all ways to find a customer", async ({ walker }) => {
  await walker.signIn();
  for (const way of [
    "CPF",
    "E-mail",
    "Número de Cartão",
    "Número de Matrícula",
    "Código de Barras",
    "Dados do cliente",
  ])
    await walker.tap("Menu", "Identificar Cliente", way);
  await walker.tap("Cancelar", "Menu", "Identificar Cliente", "Leitura de Cartão");
});

test.describe("payment", () => {
  test("by one of many plans", ({ walker }) => pay(walker, "Crédito + Cashback", byPlan));

  test("by store credit", async ({ walker }) => {
    await pay(walker, "Crediário");
    await walker.tap(/^Carnê sem entrada/, /^3x/);
  });

  test("by phone", async ({ walker }) => {
    walker.world.backOffice.data.phone.isInHand = true;
    await pay(walker, "QR Quor");
  });

  test("by one of two wallets", ({ walker }) =>
    pay(walker, "QR Quor", { "qr-quor-options": "PIX=Pix;CARTEIRA=Carteira Exemplo" }));

  test("by link", async ({ walker }) => {
    walker.world.backOffice.data.phone.isInHand = true;
    await pay(walker, "Link de Pagamento", { "payment-link.contact-confirmation-enabled": true });
    await walker.tap("Confirmar");
  });

  for (const [name, method, setting] of [
    ["by the reader's QR code", "QR Sitef", "SITEF_QR"],
    ["by the reader's link", "Link de Pagamento SiTef", "SITEF_PAYMENT_LINK"],
    ["by another store card", "Vak Pay", "VAK_PAY"],
  ] as const)
    test(name, ({ walker }) => pay(walker, method, { "available-payment-methods": setting }));

  const provider = { payment_auth_providers: "TOTVSCARD_CREDIT_BOOK=CORVANE_V1" };
  for (const [name, settings] of [
    ["by store card", {}],
    ["by store card of another provider", provider],
    ["by face", { ...provider, payment_auth_methods: "TOTVSCARD_CREDIT_BOOK=FACE_DETECTION" }],
  ] as const)
    test(name, async ({ walker }) => {
      await pay(walker, "Carnê Cliente", { ...byPlan, ...settings });
      await walker.tap(/^Carnê sem entrada/, /^3x sem juros/);
      if (name === "by face") await walker.photograph("calderine.privatelabelbiopayment");
    });

  for (const way of ["Cartão Presente", "Cartão Presente Digitado", "Cartão Presente Bipado"])
    test(`by gift card: ${way}`, async ({ walker }) => {
      await pay(walker, "Cartão Presente");
      await walker.tap(way);
      if (way.endsWith("Bipado")) await walker.read("700100000000000000016");
      await walker.agree();
    });

  test("by the customer's vouchers", async ({ walker }) => {
    await pay(walker, "Vale Troca");
    await walker.tap("Buscar CPF");
    await walker.type("Digite o CPF do cliente", CUSTOMER);
    await walker.tap("CONFIRMAR");
  });

  test("by a voucher in hand", async ({ walker }) => {
    await pay(walker, "Vale Troca");
    await walker.tap("Leitura do Código de Barras");
  });

  test("by a voucher of another provider", async ({ walker }) => {
    await pay(walker, "Vale Troca SAFE", { "available-payment-methods": "VOUCHER_SAFE" });
    await walker.tap("Digitar Códigos de Barras");
    await walker.type("Digite o código de barras", "4001");
    await walker.tap("CONFIRMAR");
  });

  test("by covenant", async ({ walker }) => {
    await walker.signIn();
    await walker.tap("Menu", "Convênio", "Associação dos Comerciários");
    await walker.type("Identificação Conveniado", "1007");
    await walker.tap("Confirmar");
    await walker.type("Senha Convênio", "1234");
    await walker.tap("Confirmar", "Selecionar");
    await walker.fillCart("1002");
    await walker.tap("Pagar", "Convênio");
  });
});

test("covenants that the app does not know", async ({ walker }) => {
  await walker.signIn({ "covenant-identification-types": "CPF" });
  await walker.tap("Menu", "Convênio");
});

test.describe("gift cards", () => {
  test("a virtual one is sold", async ({ walker }) => {
    await walker.signIn();
    await walker.tap("Menu", "Cartão de Presente", "Cartão de presente virtual", "Tema 2", "Próximo");
    await walker.tap("+ R$ 25", "Próximo");
  });

  test("one is loaded", async ({ walker }) => {
    await walker.signIn();
    await walker.tap("Menu", "Cartão de Presente", "Cartão de presente");
    await walker.type("Valor Recarga", "50,00");
  });

  test("one is loaded by its number", async ({ walker }) => {
    await walker.signIn({ giftcard_service_provider: "PROMO" });
    await walker.tap("Menu", "Cartão de Presente", "Cartão de presente");
  });
});

test.describe("orders", () => {
  test("in detail", async ({ walker }) => {
    await walker.signIn();
    await walker.tap("Menu", "Consultar Pedidos", "Detalhes do Pedido");
    await walker.type("Número do Pedido", "508", "Enter");
    await walker.tap(/Resgatar pedido/, "OK", "Pagar");
  });

  test("by state or customer", async ({ walker }) => {
    await walker.signIn({ "order-search-types": "DETAILED_V2" });
    await walker.tap("Menu", "Consultar Pedidos", "Busca de Pedidos", "CPF");
    await walker.type("Informe o CPF do cliente", CUSTOMER, "Enter");
  });

  test("of another app", async ({ walker, page }) => {
    await walker.signIn();
    const link = "nervatolmo://supervisor:1234@quor/orderretrieval?storeNumber=0012&externalOrderNumber=7002";
    await walker.catch("externalloading", "/v1/orders/external-order/show/0012/7/7002", () =>
      page.evaluate((address) => desk.device.emit("link", address), link),
    );
  });
});

test.describe("services", () => {
  test("a telephone with a warranty", ({ walker }) => sellTelephone(walker));

  test("credit for a telephone", async ({ walker }) => {
    await walker.signIn();
    await walker.tap("Menu", "Recarga Digital", /20,00/);
  });

  test("the car park", async ({ walker }) => {
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.tap("Pagar", "Débito", "Validar ticket", "OK");
    await walker.read("E1002003001$07");
    await walker.agree();
  });

  test("the car park, by a scanner", async ({ walker }) => {
    await walker.signIn({ "barcode-scanning-method": "SCANNER" });
    await walker.fillCart("1002");
    await walker.tap("Pagar", "Débito", "Validar ticket", "OK", "Informar Manualmente");
  });
});

test.describe("after the sale", () => {
  test("a receipt is printed again", async ({ walker }) => {
    await walker.signIn();
    await walker.tap("Menu", "Operações", "Reimpressão de Cupom", "CPF");
    await walker.tap("Menu", "Operações", "Reimpressão de Cupom", "Últimas vendas do terminal");
  });

  test("a telephone comes back", async ({ walker }) => {
    await sellTelephone(walker);
    await walker.identify();
    await bringBack(walker, "Devolução");
    await walker.tap(/490154203237518/, "SEGUIR", "Defeito no produto", "SEGUIR", "Sim");
  });

  test("a telephone is exchanged for the same", async ({ walker }) => {
    await sellTelephone(walker, { operations: "EXCHANGE" });
    await walker.identify();
    await bringBack(walker, "Troca");
    await walker.tap(/490154203237518/, "SEGUIR", "Defeito no produto", "SEGUIR");
  });

  test("a sale is annulled", async ({ walker }) => {
    await sellTelephone(walker);
    await bringBack(walker, "Anulação");
    await walker.tap("SEGUIR", "Defeito no produto");
    await walker.catch("calderine.annulment", "/v1/returns/return", () => walker.tap("SEGUIR"));
  });

  test("a chip is given away", async ({ walker }) => {
    await walker.signIn();
    await walker.identify();
    await walker.tap("Menu", "Operações", "Doação");
  });
});

test.describe("exchange", () => {
  test("by customer", async ({ walker }) => {
    await exchange(walker);
    await walker.tap("CPF", "Avançar", /104/);
    await takeBack(walker, "calderine.exchangetransactionrequest", "batch-return");
  });

  test("of what gets its tag now", async ({ walker }) => {
    await exchange(walker, byTags);
    await walker.tap("CPF", "Avançar", /104/, /informar o motivo/, "Defeito no produto", "OK", "SEGUIR");
  });

  test("by receipt", async ({ walker }) => {
    await exchange(walker);
    await walker.tap("Cupom", "Informar manualmente");
  });

  test("without a receipt", async ({ walker }) => {
    await exchange(walker);
    await walker.tap("Sem cupom");
  });

  test("of the third version", async ({ walker }) => {
    await walker.signIn({ operations: "EXCHANGE_V3" });
    await sell(walker, "1002");
    await startExchange(walker);
    await walker.tap("Cupom");
    await typeReceipt(walker);
    await takeBack(walker, "calderine.exchangetransactionrequestv3", "return");
  });

  test("by tags", async ({ walker }) => {
    await walker.signIn(byTags);
    await readTags(walker);
    await walker.tap("Carrinho", "Pagar", "Dinheiro", "Nova venda", "OK");
    await startExchange(walker);
    await walker.tap("Cupom", "voltar", "Sem cupom", "voltar", "Etiqueta RFID");
    await readTags(walker);
    await walker.tap(/informar o motivo/, "Defeito no produto", "OK");
    await loseTags(walker);
    await walker.tap("SEGUIR", "Seguir sem ativação");
  });
});

test.describe("tags", () => {
  test("without a sale", async ({ walker }) => {
    await walker.signIn(byTags);
    await walker.tap("Menu", "Operações", "Ativação Avulsa - RFID");
  });

  test("of a past sale", async ({ walker }) => {
    await walker.signIn(byTags);
    await walker.tap("Menu", "Operações", "Desativação de Alarmes", "Etiqueta RFID", "voltar");
    await walker.tap("Cupom", "Bipar", "Informar manualmente", "voltar", "voltar", "voltar", "CPF");
    await walker.type("Informe abaixo o CPF do cliente", CUSTOMER);
    await walker.tap("CONFIRMAR", /NSU/);
  });
});

test.describe("bills", () => {
  test("of one customer", async ({ walker }) => {
    await findBills(walker, CUSTOMER);
    await walker.tap("PAGAR", "SEGUIR", "Débito", "À vista", "À vista", "Nova venda");
  });

  test("of two kinds", async ({ walker }) => {
    await findBills(walker, "11144477735");
    await walker.tap("Fatura");
  });

  test("of two processors", async ({ walker }) => {
    await findBills(walker, "12345678909");
    await walker.tap("LUMO");
  });

  test("by their codes", async ({ walker }) => {
    await walker.signIn();
    await walker.tap("Menu", "Operações", "Pagamentos", "Ler código de barras");
    await walker.page.getByText("Cobranças", { exact: true }).tap();
    await walker.tap("Parcela 3 do contrato 4711", "Finalizar Bipagem");
  });

  test("by card", async ({ walker }) => {
    await walker.signIn();
    await walker.tap("Menu", "Operações", "Pagamentos", "Ler cartão");
  });
});

test("all reports", async ({ walker }) => {
  await walker.signIn();
  await sell(walker, "1002");
  for (const name of [
    "Minhas Vendas",
    "Vendas Loja",
    "Consolidado Loja",
    "Movimento Loja",
    "Movimento Terminal",
  ])
    await walker.tap("Menu", "Relatórios", name, "Consultar", "Ver detalhes");
});

test("the drawer", async ({ walker }) => {
  await walker.signIn();
  await walker.tap("Menu", "Financeiro", "Saldo");
  await walker.type("Login", "supervisor");
  await walker.type("Senha", "1234");
  await walker.tap("Confirmar", "Menu", "Financeiro", "Suprimentos");
});

test("screens that nothing leads to", async ({ walker, page }) => {
  await walker.signIn();
  const rules = [
    { code: "7", description: "Peça de mostruário" },
    { code: "9", description: "Caixa danificada" },
  ];
  const screens = {
    "calderine.discountsrules": { discountTypes: { description: "Negociação", discountRules: rules } },
    "calderine.employeediscounts": { discounts: rules },
    "calderine.scannedexchangev3": {},
    "calderine.voucherpayment": {},
  };
  for (const [name, params] of Object.entries(screens)) {
    await page.evaluate(([screen, given]) => window.app?.screens.go(screen as ScreenName, given as never), [
      name,
      params,
    ] as const);
    await walker.look();
  }
});
