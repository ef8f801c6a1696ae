import type { App } from "../../app";
import { MOZILLA_PEM_FILE } from "../../foundation/AppFields";
import type { Digits } from "../../foundation/BaseConfig";
import { lastDigits } from "../../foundation/values";
import { type EFTTransactionParameters, transactionType } from "../transactionType";
import { eftTerminal } from "./terminal";

const SOFTWARE_HOUSE_CNPJ = import.meta.env.VITE_SOFTWARE_HOUSE_CNPJ ?? "11222333000181";

export type Parameter = [key: string, value: unknown, secret?: "secret"];

const { CREDIT, DEBIT, CREDIT_WITH_INSTALMENTS, CANCEL, TRAIL_READ, SITEF_QR } = transactionType;
const { DEBIT_INVOICE, CONDUCTOR_CREDIT_BOOK, CONDUCTOR_CARD_STATEMENT, PELLOR_CBR } = transactionType;

/** The kit's codes, where they differ from the app's. */
const codesSent: Partial<Record<number, number>> = {
  [CREDIT_WITH_INSTALMENTS]: CREDIT,
  [CANCEL]: 3,
  [CONDUCTOR_CREDIT_BOOK]: PELLOR_CBR,
  [CONDUCTOR_CARD_STATEMENT]: PELLOR_CBR,
};
const CAN_BE_FINANCED: number[] = [
  CREDIT,
  CREDIT_WITH_INSTALMENTS,
  CONDUCTOR_CREDIT_BOOK,
  CONDUCTOR_CARD_STATEMENT,
  SITEF_QR,
  TRAIL_READ,
];
const conductorTypes: Partial<Record<number, string>> = {
  [CONDUCTOR_CREDIT_BOOK]: "1",
  [CONDUCTOR_CARD_STATEMENT]: "2",
};
const serverTypes: Partial<Record<string, string>> = { Auttar: "3", Quor: "0", SoftwareExpress: "1" };

/** Writes the parameters as the one text that the kit expects. */
export function parseParameters(parameters: Parameter[]): string {
  return parameters.map(([key, value]) => `${key}=${value ?? ""};`).join("");
}

/** Writes the parameters for the log, with their secrets hidden. */
export function withoutSecrets(parameters: Parameter[]): string {
  return parseParameters(parameters.map(([key, value, secret]) => [key, secret ? "*****" : value]));
}

/** The parameters of every call: they name the terminal and its card server. */
export function defaultParameters(
  app: App,
  usePinpad = true,
  sale = app.configService.nsuControll.currentCartNSU(),
): Parameter[] {
  const { configService, platform } = app;
  const { config } = configService;
  const { establishmentCode, secure } = config.tefserver;
  const provider = config.tefserver.provider ?? "";
  const { companyNumber, storeNumber, terminalNumber, storeDocument } = eftTerminal(app);
  const operators = config.business.mobile_recharge_operators ?? "";
  const isQuor = provider === "Quor";
  return [
    ["CupomFiscal", lastDigits(sale, 6)],
    // The kit must not undo what an earlier transaction left open: the payment queue does that.
    ["TratarDesfazimento", "000"],
    ["Batch", !isQuor],
    ["TipoServidorTEF", serverTypes[provider]],
    ["TipoInterface", "1"],
    ["MensagemDisplayPinPad", "QUOR"],
    ["PinPadAtivo", usePinpad ? "1" : "0"],
    ["NumeroTerminalSiTef", `SE${lastDigits(terminalNumber, 6)}`],
    ["CNPJAutomacao", isQuor ? storeDocument : SOFTWARE_HOUSE_CNPJ],
    ["CNPJESTAB", storeDocument],
    ["CNPJSoftwareHouse", SOFTWARE_HOUSE_CNPJ],
    ["NUMPDV", terminalNumber],
    ["NUMESTAB", isQuor ? lastDigits(companyNumber, 4) : companyNumber],
    ["NUMESTABTEF", establishmentCode || companyNumber],
    ["CodigoEmpresaSiTef", lastDigits(storeNumber, 8)],
    ["NUMLOJA", storeNumber],
    ["OperadorasTelefonia", operators.length > 3 ? operators : "KEV#LD"],
    ["ComunicacaoSSL", secure ? "1" : "0"],
    ["IDTerminal", `${config.storeNumber}${config.terminalNumber}`],
    ["SerialDispositivo", platform.device.uuid],
    ...serverParameters(app),
  ];
}

function serverParameters({ configService, dataSourceManager }: App): Parameter[] {
  const { tefserver } = configService.config;
  const { host, port, secondaryHost, secondaryPort, httpsPassword, httpsPasswordType } = tefserver;
  const { certificatePassword, certificateActivationKey, sslProvider } = tefserver;
  const parameters: Parameter[] = [];
  if (certificatePassword) parameters.push(["SenhaCertificado", certificatePassword, "secret"]);
  if (host?.startsWith("https"))
    parameters.push(
      ["HTTPServidor", host],
      ["SenhaHTTPServidor", httpsPassword, "secret"],
      ["SenhaHTTPHexa", httpsPasswordType === "HEXADECIMAL" ? "1" : "0"],
      ["IPServidor", host],
      ["PortaServidor", httpsPassword, "secret"],
    );
  else
    parameters.push(
      ["IPServidor", host],
      ["IPServidorSiTef", host],
      ["PortaServidorSiTef", port],
      ["PortaServidor", port],
      ["IPServidorSecundario", secondaryHost],
      ["PortaServidorSecundario", secondaryPort],
    );
  if (certificateActivationKey !== undefined)
    parameters.push(["ChaveAtivacaoCertificado", certificateActivationKey, "secret"]);
  if (sslProvider) parameters.push(["ProvedorSSL", sslProvider]);
  if (sslProvider === "SOFTWARE_EXPRESS")
    parameters.push(["CaminhoCertificado", dataSourceManager.getCertificateAbsolutePath(MOZILLA_PEM_FILE)]);
  return parameters;
}

/** The parameters of this transaction. Those without a value are left out. */
export function transactionParameters(transaction: EFTTransactionParameters): Parameter[] {
  const { transactionType: type = 0, originTransactionType, transactionNSU, cardProcessor } = transaction;
  const { instalmentsNumber, typedCardNumber, listNotAcceptedVouchers = [] } = transaction;
  const phone = transaction.DDD && transaction.phoneNumber ? transaction : {};
  const conductorType = conductorTypes[type];
  const nsu = transactionNSU?.trim();

  const parameters: Parameter[] = [
    ["CodigoTransacao", codesSent[type] ?? type],
    ["ValorTransacao", inCents(transaction.amount)],
    ["CodigoOperador", transaction.operatorCode ?? ""],
    ["TipoTransacaoCancelamento", when(type === CANCEL && originTransactionType, typeGivenBack(transaction))],
    ["DDDTelefone", phone.DDD],
    ["NumeroTelefone", phone.phoneNumber],
    ["CodigoOperadora", phone.mobileOperatorCode],
    ["NumeroParcelas", instalmentsNumber || undefined],
    ["TipoFinanciamento", financing(transaction)],
    ["TipoTransacaoPellor", conductorType],
    ["ContrataSeguro", when(conductorType, transaction.hasInsurance ? "S" : "N")],
    ["TipoParcelamento", when(conductorType, Number(transaction.charges) > 0 ? "3" : "4")],
    ["CodigoProcessadora", when(conductorType, transaction.processorCode || undefined)],
    ["DataTransacao", transaction.transactionDate],
    ["NSUTransacao", nsu],
    ["NumeroControle", when(type === CANCEL, nsu)],
    ["DevolveStringQRCode", when(transaction.returnQRCodeString, "1")],
    ["CPFColetado", transaction.customerDocument?.replace(/\D/g, "")],
    ["ListaVouchersNaoAceitos", listNotAcceptedVouchers.join(",") || undefined],
    ["NumeroCartaDigtado", typedCardNumber, "secret"],
    ["NumeroCartaoDigitado", typedCardNumber, "secret"],
    ["DataVencimentoCartao", transaction.cardExpirationDate, "secret"],
    ["RedeDestino", cardProcessor],
    ["CodigoPlanoPagamento", when(cardProcessor === "CONDUCTOR", transaction.paymentPlanCode)],
    ["OperacaoSerialPDV", transaction.activationOpCode],
  ];
  return (
    parameters
      // Plans and customers have null where the back office knows nothing.
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([key, value, secret]) => [key, onlyValue(value), secret])
  );
}

/**
 * Turns reais into whole cents; a text has two decimals. The minus sign stays, so that a negative amount doesn't become
 * a charge.
 */
export function inCents(amount: Digits = ""): string {
  return (typeof amount === "number" && amount ? amount.toFixed(2) : `${amount}`).replace(/[^\d-]/g, "");
}

/** "0" for a payment at once, "1" for instalments by the card's administrator, "2" for instalments by the store. */
function financing({ transactionType: type = 0, instalmentsNumber, interestType }: EFTTransactionParameters) {
  if (type === DEBIT || type === DEBIT_INVOICE) return "0";
  if (!CAN_BE_FINANCED.includes(type)) return undefined;
  if (instalmentsNumber === undefined) return { [CREDIT]: "0", [CREDIT_WITH_INSTALMENTS]: "2" }[type];
  if (instalmentsNumber <= 1) return "0";
  return interestType === "AUTHORIZER" ? "1" : "2";
}

function typeGivenBack({ originTransactionType }: EFTTransactionParameters): string {
  return originTransactionType === DEBIT ? "2" : "1";
}

function when<Value>(applies: unknown, value: Value): Value | undefined {
  return applies ? value : undefined;
}

/** Removes semicolons, so that a typed text can't begin another parameter. */
function onlyValue(value: unknown): string {
  return `${value}`.replace(/;/g, "");
}
