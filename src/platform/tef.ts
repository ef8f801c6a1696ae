/**
 * The kit of the card reader, which also speaks with the card server. While one of its three operations runs it asks
 * the operator, and waits for `sendCallbackResponse` each time; then come the result or the failure.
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

/** What the kit wants of the operator. */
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

/** What became of a transaction; each provider has keys of its own. */
export interface EFTTransactionResult extends Partial<Record<ResultKey, string>> {
  action?: string;
}

type ResultKey =
  // The payment's numbers: at the card server, by which it is confirmed and undone, and at the network.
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
  // A terminal that was activated.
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
