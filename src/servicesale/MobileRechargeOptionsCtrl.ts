import type { App } from "../app";
import type { Visit } from "../shell/Visit";
import type { MobileRechargeOption } from "./MobileRechargeService";

/** Asks how much credit the phone gets. */
export class MobileRechargeOptionsCtrl {
  /** The cheapest first. */
  options: MobileRechargeOption[] = [];
  isLoading = true;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    void this.load();
  }

  async choose(mobileRechargeOption: MobileRechargeOption): Promise<void> {
    const { utilService } = this.app;
    await utilService.navigateWithoutHistory("calderine.mobilerechargephonenumber", { mobileRechargeOption });
  }

  private async load(): Promise<void> {
    const { alertService, logService, mobileRechargeService, utilService } = this.app;
    try {
      const options = await this.visit.here(mobileRechargeService.searchOptions());
      this.isLoading = false;
      this.options = options.sort((a, b) => a.value - b.value);
      if (options.length) return;
      await this.visit.here(alertService.warn("Não existem opções de recarga disponíveis."));
    } catch (failure) {
      this.isLoading = false;
      logService.error(failure);
      const text = "Não foi possível obter as opções de recarga disponíveis. ";
      await this.visit.here(alertService.restError(failure, text));
    }
    await utilService.navigateToMainScreen();
  }
}
