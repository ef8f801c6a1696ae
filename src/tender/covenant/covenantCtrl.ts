import type { App } from "../../app";
import { messageOf } from "../../foundation/failures";
import { marked } from "../../shell/text";
import type { Visit } from "../../shell/Visit";
import type { Covenant, CovenantFilter } from "./CovenantService";

/** Milliseconds without another letter, after which the covenants are sought. */
const PAUSE = 800;

/** The covenant of the sale, which can be taken off it, or all under which it could stand. */
export class covenantCtrl {
  readonly filterCovenant: Required<CovenantFilter> = { code: "", description: "" };
  /** As many as were found so far. */
  listAllCovenant: Covenant[] = [];
  hasMore = false;
  /** There is an answer for what stands in the filter. */
  isFound = false;
  private dataPageIndex = 0;
  private stopWaiting = () => {};

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    if (!this.selectedCovenant) void app.busy.during("Por favor, aguarde...", this.search());
  }

  get selectedCovenant(): Covenant | undefined {
    return this.app.covenantService.currentCovenant;
  }
  /** Those of which the customer is a member, as far as more than their number is known. */
  get listMyCovenant(): Partial<Covenant>[] {
    const { customer } = this.app.cartService.cart;
    return (customer?.covenants ?? []).filter(({ code, description }) => code && description);
  }

  /** Text in one field shuts the other. */
  isShut(field: keyof CovenantFilter): boolean {
    return Object.entries(this.filterCovenant).some(([name, text]) => name !== field && text !== "");
  }

  change(field: keyof CovenantFilter, text: string): void {
    this.filterCovenant[field] = text;
    this.stopWaiting();
    this.isFound = false;
    this.stopWaiting = this.visit.after(PAUSE, () => void this.search());
  }

  private async search(): Promise<void> {
    this.listAllCovenant = [];
    this.dataPageIndex = 0;
    await this.showMore();
  }

  async showMore(): Promise<void> {
    const { alertService, covenantService } = this.app;
    const list = this.listAllCovenant;
    this.hasMore = false;
    this.dataPageIndex++;
    try {
      const found = await covenantService.searchCovenants(this.dataPageIndex, this.filterCovenant);
      // What was asked for before the filter changed is of no use any more.
      if (this.visit.ended || list !== this.listAllCovenant) return;
      list.push(...found);
      this.isFound = true;
      this.hasMore = found.length === covenantService.pageSize;
    } catch (failure) {
      if (this.visit.ended || list !== this.listAllCovenant) return;
      this.listAllCovenant = [];
      this.isFound = false;
      alertService.show(
        "Erro!",
        marked(messageOf(failure, "Não foi possível consultar os convênios.")),
        "Ok",
      );
    }
  }

  async select(covenant: Partial<Covenant>): Promise<void> {
    await this.app.utilService.navigateWithoutHistory("calderine.covenantidentification", { covenant });
  }

  /** What the system has given goes, and is sought anew without the covenant. What somebody has given stays. */
  remove(): void {
    const { automaticDiscounts, covenantService } = this.app;
    covenantService.clearCovenant();
    automaticDiscounts.takeBack();
    void this.search();
  }
}
