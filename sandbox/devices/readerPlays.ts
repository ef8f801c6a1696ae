import { transactionType } from "../../src/eft/transactionType";
import { storeCard, trackOf } from "./cards";
import type { ReaderTurn } from "./readerTurn";
import { standIn } from "./standIn";

const { ACTIVATE_PROVIDED_TERMINAL, CHECK_PHONE_NUMBER, MOBILE_RECHARGE } = transactionType;
const { PELLOR_BILLING_PAYMENT, SITEF_QR, TRAIL_READ } = transactionType;
/** The reader's code for giving a payment back. */
const REVERSAL = 3;
/** Data about a wallet, which the reader adds to that of a card. */
const wallet = { IdCarteiraDigital: "7", NomeCarteiraDigital: "CARTEIRA EXEMPLO", TipoProduto: "02" };

/**
 * Plays the reader when a test gives no instructions. The cents of an amount decide: ,51 is refused, and ,52 is never
 * answered.
 */
export async function playAlong(turn: ReaderTurn): Promise<void> {
  const { NUMLOJA, NUMPDV, CodigoTransacao } = turn.parameters;
  switch (Number(CodigoTransacao)) {
    case ACTIVATE_PROVIDED_TERMINAL:
      return turn.finish({ NumeroEmpresa: "1", NumeroLoja: NUMLOJA ?? "", NumeroPDV: NUMPDV ?? "" });
    case CHECK_PHONE_NUMBER:
      return turn.parameters.NumeroTelefone?.endsWith("51")
        ? turn.refuse("TELEFONE INVALIDO")
        : turn.finish();
    case PELLOR_BILLING_PAYMENT:
      return turn.approve({ DataFiscal: "20270310", HoraFiscal: "140000" });
    case MOBILE_RECHARGE:
      return turn.approve(rechargeReceipts(turn));
    case REVERSAL:
      return giveBack(turn);
    case SITEF_QR:
      return payByPhone(turn);
    default:
      await turn.askForInstalments();
      await turn.show("INSIRA O CARTAO");
  }
  if (turn.cents % 100 === 52) return;
  const isReading = Number(CodigoTransacao) === TRAIL_READ;
  if (isReading) turn.card = storeCard;
  const reason = (await turn.takeCard()) ?? (turn.cents % 100 === 51 ? "CARTAO RECUSADO" : undefined);
  if (reason) return turn.refuse(reason);
  if (isReading) return turn.finish({ Trilha2: trackOf(turn.card) });
  await turn.approve();
}

function rechargeReceipts({ cents, parameters }: ReaderTurn) {
  const value = (cents / 100).toFixed(2).replace(".", ",");
  const text = `RECARGA DE CELULAR ${parameters.DDDTelefone} ${parameters.NumeroTelefone}\nVALOR R$ ${value}`;
  return {
    ComprovanteCliente: `${text}\nVIA CLIENTE`,
    ComprovanteEstabelecimento: `${text}\nVIA ESTABELECIMENTO`,
  };
}

/** Lets the customer pay by QR code with the wallet on his phone. */
async function payByPhone(turn: ReaderTurn): Promise<void> {
  const { phone } = turn.reader;
  const payment = await phone.scan("QR Sitef", turn.cents / 100);
  await turn.ask({ function: "exibirQRCode", qrCode: standIn(`phone/${payment.id}`) });
  let state = payment.state;
  while (state === "open") {
    await turn.wait(1000);
    if (await turn.isCancelled()) await phone.answer(payment, "closed");
    const { payments } = await phone.look();
    state = payments.find(({ id }) => id === payment.id)?.state ?? "closed";
  }
  if (state === "paid") return turn.approve(wallet);
  turn.refuse(state === "closed" ? "OPERACAO CANCELADA" : "PAGAMENTO RECUSADO");
}

async function giveBack(turn: ReaderTurn): Promise<void> {
  const { NSUTransacao, TipoTransacaoCancelamento } = turn.parameters;
  const payment = turn.reader.network.reversible(NSUTransacao);
  if (!payment) return turn.refuse("TRANSACAO NAO ENCONTRADA");
  if (!TipoTransacaoCancelamento)
    await turn.ask({
      function: "selecionaOpcaoEx",
      label: "SELECIONE O TIPO DE CANCELAMENTO",
      opcoes: '(1,"CARTAO DE CREDITO")#(2,"CARTAO DE DEBITO")',
    });
  await turn.approve({}, { cents: -turn.cents, reverses: payment.number });
}

/** Confirms or undoes a payment, as the provider's server does. */
export async function settle(turn: ReaderTurn): Promise<void> {
  const what = turn.operation === "confirmTransaction" ? "confirm" : "undo";
  const { NSUTransacao, TipoServidorTEF } = turn.parameters;
  const isKnown = await turn.reader.network.settle(what, NSUTransacao, TipoServidorTEF !== "0");
  if (isKnown) turn.finish();
  else turn.refuse("TRANSACAO NAO ENCONTRADA");
}
