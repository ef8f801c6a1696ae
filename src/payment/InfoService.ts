import type { App } from "../app";

/** Compares card networks at the back office. */
export class InfoService {
  constructor(private readonly app: App) {}

  /** Fails when the card belongs to another network than the order has fixed for the payment. */
  async checkCTFAuthorizerCodeSimilarity(
    orderAuthorizerCode: string | undefined,
    paymentAuthorizerCode: string | undefined,
  ): Promise<void> {
    const { configService, httpService } = this.app;
    const { provider } = configService.config.tefserver;
    if (!orderAuthorizerCode || !paymentAuthorizerCode || provider !== "Auttar") return;

    const codes = { code1: orderAuthorizerCode, code2: paymentAuthorizerCode };
    const answer = await httpService
      .post<{ result?: boolean }>("/v1/company/info/ctf/similarityCheck", codes, { needs: [] })
      .catch((cause) => {
        // The failure's own text would not help an operator who takes a payment.
        throw new Error("", { cause });
      });
    if (!answer?.result) throw new Error("Bandeira não é válida para o pagamento.");
  }
}
