import type { EFTTransactionResult } from "../../src/platform/tef";
import type { CardPayment } from "./cardNetwork";

/** The cards that lie on the desk, by what is on their magnetic stripes. */
export const tracks = {
  store: "6060110000000017=29121010000000000000",
  gift: "8800110000000025=29121010000000000000",
  otherGift: "6370950000000033=29121010000000000000",
};

/** What a provider tells of an approved payment. */
export function resultOf(payment: CardPayment, instalments = "1"): EFTTransactionResult {
  const isDebit = payment.type === "2";
  const value = (Math.abs(payment.cents) / 100).toFixed(2).replace(".", ",");
  const receipt = (copy: string) =>
    [
      "REDE EXEMPLO",
      isDebit ? "DEBITO A VISTA" : "CREDITO",
      "VISA  ************4242",
      `NSU ${payment.number}  AUT 123456`,
      `VALOR R$ ${value}`,
      copy,
    ].join("\n");
  return {
    NSU: payment.number,
    NSURede: `9${payment.number}`,
    CodigoAutorizacao: "123456",
    CodigoAutorizadora: "0005",
    CodigoVAN: "5",
    CodigoRede: "0005",
    IndiceCodigoRede: "0005",
    CodigoOperadora: "1",
    NomeOperadora: isDebit ? "VISA ELECTRON" : "VISA",
    NomeAdquirente: "REDE EXEMPLO",
    NomeRede: "REDE EXEMPLO",
    CNPJRede: "01425787000104",
    IndiceCodigoBandeira: "1",
    CodigoBandeiraSefaz: "01",
    NomeBandeiraCartao: "VISA ",
    NumeroCartao: "424242******4242",
    UltimosDigitosCartao: "4242",
    DataValidadeCartao: "1229",
    TipoFinanciamento: "0",
    NumeroParcelas: instalments,
    ComprovanteCliente: receipt("VIA CLIENTE"),
    ComprovanteEstabelecimento: receipt("VIA ESTABELECIMENTO"),
  };
}
