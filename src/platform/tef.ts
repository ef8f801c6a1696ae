/**
 * The kit of the card reader, which also speaks with the card server. While one of its three operations runs, it sends
 * requests for the operator and waits for a `sendCallbackResponse` to each. The result or the failure comes last.
 */
export interface Tef {
  isProviderSupported(provider: string): boolean;
  executeTransaction: TefOperation;
  undoTransaction: TefOperation;
  confirmTransaction: TefOperation;
  sendCallbackResponse(response: EFTCallbackResponse): void;
}

/** The parameters are one text: each key, "=", its value and ";". */
export type TefOperation = (
  onResult: (result: EFTCallbackRequest | EFTTransactionResult) => void,
  onFailure: (failure: TefFailure) => void,
  parameters: string,
) => void;

/** A question or a message of the kit for the operator. */
export interface EFTCallbackRequest {
  action: "InputCallback";
  function: string;
  mensagem?: string;
  label?: string;
  /** `(1,"Magnético")#(2,"Digitado")` */
  opcoes?: string;
  qrCode?: string;
  iDigitosExatos?: number | string;
  iMinimoDigitos?: number | string;
  iMaximoDigitos?: number | string;
  tamanhoMax?: number | string;
  minimoDigitos?: number | string;
  maximoDigitos?: number | string;
}

export interface EFTCallbackResponse {
  resultado: number | string;
  intRetorno: number | string;
  stringRetorno: string;
}

/** The result of a transaction. Which keys it has depends on the provider. */
export interface EFTTransactionResult extends Partial<Record<ResultKey, string>> {
  action?: string;
}

type ResultKey =
  // The payment's numbers. `NSU` is that of the card server: the payment is confirmed and undone by it. `NSURede` is
  // that of the card network.
  | "NSU"
  | "NSURede"
  | "CodigoAutorizacao"
  // Who approved it.
  | "CodigoAutorizadora"
  | "CodigoVAN"
  | "CodigoRede"
  | "IndiceCodigoRede"
  | "CodigoOperadora"
  | "NomeOperadora"
  | "NomeAdquirente"
  | "NomeRede"
  | "CNPJRede"
  // The card.
  | "IndiceCodigoBandeira"
  | "CodigoBandeiraSefaz"
  | "NomeBandeiraCartao"
  | "NumeroCartao"
  | "UltimosDigitosCartao"
  | "DataValidadeCartao"
  | "Trilha2"
  | "TipoFinanciamento"
  | "NumeroParcelas"
  | "ComprovanteCliente"
  | "ComprovanteEstabelecimento"
  // A wallet.
  | "IdCarteiraDigital"
  | "NomeCarteiraDigital"
  | "TipoProduto"
  // The terminal that was activated.
  | "NumeroEmpresa"
  | "NumeroLoja"
  | "NumeroPDV"
  // A card statement that was paid: YYYYMMDD and HHMMSS in Brasília.
  | "DataFiscal"
  | "HoraFiscal";

export interface TefFailure {
  MensagemErro?: string;
  CodigoRetornoFuncao?: number | string;
}
