import type { App } from "../app";
import type { SalePayment } from "../payment/SalePayment";
import type { EFTTransactionResult } from "../platform/tef";

interface Approval extends Partial<SalePayment> {
  paymentAuthorizerBrandType?: string | undefined;
  paymentAuthorizerBrandName?: string | undefined;
  paymentAuthorizerCode?: string | number | undefined;
  vanCode?: string | undefined;
  paymentMethodIndicator?: string | undefined;
  paymentAuthorizerNSU?: string | undefined;
  customerPaymentVoucher?: string | undefined;
  bussinessPaymentVoucher?: string | undefined;
  acquirerName?: string | undefined;
}

/**
 * The fields of a payment's record that come from the reader's result. For an unknown provider `paymentAuthorizerCode`
 * is missing.
 */
export function approvalFields(app: App, result: EFTTransactionResult): Approval {
  return {
    paymentAuthorizerBrandType: result.IndiceCodigoBandeira,
    paymentAuthorizerBrandName: result.NomeBandeiraCartao?.trim(),
    ...authoriser(app, result),
    paymentAuthorizationCode: result.CodigoAutorizacao,
    paymentMethodIndicator: result.TipoFinanciamento,
    paymentAuthorizationNSU: result.NSU,
    paymentAuthorizerNSU: result.NSURede,
    customerPaymentVoucher: result.ComprovanteCliente,
    bussinessPaymentVoucher: result.ComprovanteEstabelecimento,
    acquirerName: result.NomeAdquirente,
  };
}

function authoriser({ configService }: App, result: EFTTransactionResult): Approval {
  if (configService.device.lio) return { paymentAuthorizerCode: 0 };
  const { CodigoAutorizadora, CodigoVAN, IndiceCodigoRede } = result;
  switch (configService.config.tefserver.provider) {
    case "Auttar":
      return { paymentAuthorizerCode: CodigoAutorizadora, vanCode: CodigoVAN };
    case "Quor":
    case "SoftwareExpress":
      return { paymentAuthorizerCode: IndiceCodigoRede, vanCode: withoutZeros(IndiceCodigoRede) };
    default:
      return {};
  }
}

/** Turns "0005" into "5". */
export function withoutZeros(code?: string): string | undefined {
  return code ? `${Number.parseInt(code, 10)}` : undefined;
}
