import type { EFTTransactionResult } from "../../src/platform/tef";
import type { CardPayment } from "./cardNetwork";
import { bankCard } from "./cards";

/** A provider's data about an approved payment. */
export function resultOf(payment: CardPayment, instalments = "1", card = bankCard): EFTTransactionResult {
  const lastDigits = card.number.slice(-4);
  const isDebit = ["2", "216"].includes(payment.type);
  const value = (Math.abs(payment.cents) / 100).toFixed(2).replace(".", ",");
  const receipt = (copy: string) =>
    [
      "REDE EXEMPLO",
      isDebit ? "DEBITO A VISTA" : "CREDITO",
      `${card.brand}  ************${lastDigits}`,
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
    NomeOperadora: `${card.brand} ${isDebit ? "DEBITO" : "CREDITO"}`,
    NomeAdquirente: "REDE EXEMPLO",
    NomeRede: "REDE EXEMPLO",
    CNPJRede: "01425787000104",
    IndiceCodigoBandeira: "1",
    CodigoBandeiraSefaz: "01",
    NomeBandeiraCartao: `${card.brand} `,
    NumeroCartao: `${card.number.slice(0, 6)}******${lastDigits}`,
    UltimosDigitosCartao: lastDigits,
    DataValidadeCartao: "1229",
    TipoFinanciamento: "0",
    NumeroParcelas: instalments,
    ComprovanteCliente: receipt("VIA CLIENTE"),
    ComprovanteEstabelecimento: receipt("VIA ESTABELECIMENTO"),
  };
}
