import type { Walker } from "./Walker";

type Walk = (walker: Walker) => Promise<void>;
const CUSTOMER = "52998224725";

/** What somebody does who wants to see everything; each begins in a world of its own. */
export const walks: Record<string, Walk> = {
  async findingProducts(walker) {
    await walker.signIn();
    await walker.read("1003");
    await walker.tap("Menu", "Consultar Produtos");
    await walker.type("Descrição", "camis", "Enter");
  },
  async discountByRule(walker) {
    await walker.signIn();
    await walker.fillCart("1003");
    await walker.tap("Opções de Tênis de corrida", "Descontos", "Negociação");
  },
  async discounts(walker) {
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.tap("Opções de Calça jeans", "Descontos", "incluir", "Percentual");
  },
  async discountOnSale(walker) {
    walker.set({ "promotion-engine-enabled": true });
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.tap("FINALIZAR", "Seguir sem aplicar desconto", "+ Desconto cupom", "incluir");
  },
  async customers(walker) {
    await walker.signIn();
    await walker.tap("Menu", "Identificar Cliente", "CPF");
    for (const name of [
      "E-mail",
      "Número de Cartão",
      "Número de Matrícula",
      "Código de Barras",
      "Dados do cliente",
    ])
      await walker.tap("Menu", "Identificar Cliente", name);
  },
  async reports(walker) {
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.tap("Pagar", "Débito", "Nova venda", "OK");
    for (const name of [
      "Minhas Vendas",
      "Vendas Loja",
      "Consolidado Loja",
      "Movimento Loja",
      "Movimento Terminal",
    ]) {
      await walker.tap("Menu", "Relatórios", name, "Consultar", "Ver detalhes");
    }
  },
  async drawer(walker) {
    await walker.signIn();
    await walker.tap("Menu", "Financeiro", "Saldo");
    await walker.type("Login", "supervisor");
    await walker.type("Senha", "1234");
    await walker.tap("Confirmar");
    await walker.tap("Menu", "Financeiro", "Suprimentos");
  },
  async reprint(walker) {
    await walker.signIn();
    await walker.tap("Menu", "Operações", "Reimpressão de Cupom", "Últimas vendas do terminal");
  },
  async giftCardSale(walker) {
    await walker.signIn();
    await walker.tap("Menu", "Cartão de Presente", "Cartão de presente virtual", "Tema 2", "Próximo");
    await walker.tap("+ R$ 25", "Próximo");
  },
  async giftCardPayment(walker) {
    await walker.signIn();
    await walker.fillCart("1001");
    await walker.tap("Pagar", "Cartão Presente", "Cartão Presente Digitado");
  },
  async vouchers(walker) {
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.tap("Pagar", "Vale Troca", "Buscar CPF");
    await walker.type("Digite o CPF do cliente", CUSTOMER);
    await walker.tap("CONFIRMAR", /30,00/, "Utilizar");
  },
  async covenant(walker) {
    await walker.signIn();
    await walker.tap("Menu", "Convênio", "Associação dos Comerciários");
    await walker.type("Identificação Conveniado", "1007");
    await walker.tap("Confirmar");
    await walker.type("Senha Convênio", "1234");
    await walker.tap("Confirmar", "Selecionar");
    await walker.fillCart("1002");
    await walker.pay("Convênio");
  },
  async phone(walker) {
    await walker.signIn();
    await walker.fillCart("1001");
    await walker.identify(CUSTOMER);
    await walker.pay("QR Quor");
  },
  async sale(walker) {
    await walker.signIn("operador");
    await walker.fillCart("1002");
    await walker.tap("Pagar", "Débito");
    await walker.tap("Nova venda");
  },
  async orders(walker) {
    await walker.signIn();
    await walker.tap("Menu", "Consultar Pedidos", "Detalhes do Pedido");
    await walker.type("Número do Pedido", "505", "Enter");
  },
  async cardPlans(walker) {
    walker.set({ "payment-plan-enabled": true });
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.identify(CUSTOMER);
    await walker.pay("Crédito + Cashback");
  },
  async storeCardByFace(walker) {
    walker.set({
      "payment-plan-enabled": true,
      payment_auth_methods: "TOTVSCARD_CREDIT_BOOK=FACE_DETECTION",
      payment_auth_providers: "TOTVSCARD_CREDIT_BOOK=CORVANE_V1",
    });
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.identify(CUSTOMER);
    await walker.pay("Carnê Cliente");
    await walker.tap(/^Carnê sem entrada/, /^3x sem juros/);
  },
  async storeCardByPassword(walker) {
    walker.set({ "payment-plan-enabled": true });
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.identify(CUSTOMER);
    await walker.pay("Carnê Cliente");
    await walker.tap(/^Carnê sem entrada/, /^3x sem juros/);
  },
  async storeCardOfProvider(walker) {
    walker.set({
      "payment-plan-enabled": true,
      payment_auth_providers: "TOTVSCARD_CREDIT_BOOK=CORVANE_V1",
    });
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.identify(CUSTOMER);
    await walker.pay("Carnê Cliente");
    await walker.tap(/^Carnê sem entrada/, /^3x sem juros/);
  },
  async storeCredit(walker) {
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.identify(CUSTOMER);
    await walker.pay("Crediário");
  },
  async paymentLink(walker) {
    walker.set({ "payment-link.contact-confirmation-enabled": true });
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.identify(CUSTOMER);
    await walker.pay("Link de Pagamento");
  },
  async otherProviders(walker) {
    walker.set({
      "available-payment-methods": "SITEF_QR SITEF_PAYMENT_LINK VAK_PAY VOUCHER_SAFE VOUCHER_OMNI",
    });
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.identify(CUSTOMER);
    await walker.pay("QR Sitef");
  },
  async wallets(walker) {
    walker.set({ "qr-quor-options": "PIX=Pix;CARTEIRA=Carteira Exemplo" });
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.pay("QR Quor");
  },
  async giftCardByReader(walker) {
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.tap("Pagar", "Cartão Presente", "Cartão Presente");
  },
  async linkOfReader(walker) {
    walker.set({ "available-payment-methods": "SITEF_PAYMENT_LINK" });
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.identify(CUSTOMER);
    await walker.pay("Link de Pagamento SiTef");
  },
  async vakPay(walker) {
    walker.set({ "available-payment-methods": "VAK_PAY" });
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.identify(CUSTOMER);
    await walker.pay("Vak Pay");
  },
  async voucherOfSafe(walker) {
    walker.set({ "available-payment-methods": "VOUCHER_SAFE" });
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.tap("Pagar", "Vale Troca SAFE", "Digitar Códigos de Barras");
  },
  async voucherBefore(walker) {
    await walker.signIn();
    await walker.fillCart("1002");
    await walker.tap("Pagar", "Vale Troca", "Leitura do Código de Barras");
  },
  async giftCardRecharge(walker) {
    await walker.signIn();
    await walker.tap("Menu", "Cartão de Presente", "Cartão de presente");
  },
  async giftCardBefore(walker) {
    await walker.signIn();
    await walker.fillCart("1001");
    await walker.tap("Pagar", "Cartão Presente", "Cartão Presente Bipado");
    await walker.read("700100000000000000016");
  },
  async prescriptions(walker) {
    walker.set({ "enable-prescription": true });
    await walker.signIn();
    await walker.tap("Menu", "Receitas");
  },
  async orderOfAnotherSystem(walker) {
    await walker.signIn();
    await walker.tap("Menu", "Consultar Pedidos", "Detalhes do Pedido");
    await walker.type("Número do Pedido", "508", "Enter");
    await walker.tap(/Resgatar pedido/, "OK", "Pagar");
  },
  async orderList(walker) {
    await walker.signIn();
    await walker.tap("Menu", "Consultar Pedidos", "Busca de Pedidos");
  },
};
