import type { App } from "../app";
import type { Visit } from "../shell/Visit";
import type { EWalletPaymentParams } from "./EWalletPaymentCtrl";
import type { EWallet } from "./EWalletService";

interface EWalletSpecificPaymentParams extends EWalletPaymentParams {
  /** Codes of payment methods, by the id of their wallet in capitals. */
  options: Record<string, string>;
}

/** The customer says with which of several wallets he pays. */
export class EWalletSpecificPaymentCtrl {
  /** Undefined until the back office has answered. */
  wallets: EWallet[] | undefined;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    private readonly params: EWalletSpecificPaymentParams,
  ) {
    void this.search();
  }

  private async search(): Promise<void> {
    const { alertService, configService, eWalletService } = this.app;
    const { storeNumber } = configService.config;
    const request = { storeNumber, walletType: this.params.paymentMethod.id };
    try {
      const { wallets } = (await this.visit.here(eWalletService.availableWallets(request))) ?? {};
      if (wallets?.length) {
        this.wallets = wallets;
        return;
      }
      const none = "Não existem carteiras digitais para a forma escolhida.";
      await this.visit.here(alertService.warn(none));
    } catch (failure) {
      const reason = "Não foi possível processar carteiras digitais específicas! ";
      await this.visit.here(alertService.restError(failure, reason));
    }
    await this.goBack();
  }

  async selectWallet(wallet: EWallet): Promise<void> {
    const { logService, utilService } = this.app;
    const { options, paymentMethod, paymentValue } = this.params;
    logService.info(`Wallet de pagamento selecionado: ${wallet.name}`);
    await utilService.navigate("calderine.e-wallet-payment", {
      paymentValue,
      paymentMethod: { ...paymentMethod, selectedMethodDetail: wallet },
      subPaymentMethodCode: options[wallet.walletId.toUpperCase()],
    });
  }

  async goBack(): Promise<void> {
    await this.app.utilService.navigateWithoutHistory("calderine.paymentmethods");
  }
}
