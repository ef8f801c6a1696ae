import type { App } from "../../app";
import { findRead } from "../../capture/findRead";
import { withoutLabel } from "../../catalog/PartnerProductCode";
import type { Visit } from "../../shell/Visit";
import { type ExchangeParams, openItems, priceRefusal, withoutReceipt } from "./exchange";

/** Adds products without a receipt, one after another, by a code that is read or typed. */
export class CouponlessEntry {
  code = "";
  private isSearching = false;

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly params: ExchangeParams,
  ) {}

  /** Takes a code from a scanner. Ignores it while a product is being searched. */
  async read(code: string): Promise<void> {
    if (this.isSearching) return;
    this.app.logService.info(`Leitura SLED: ${code}`);
    await this.add(code);
  }

  async addProduct(): Promise<void> {
    await this.add(this.code);
    this.code = "";
  }

  private async add(code: string): Promise<void> {
    const { app, params, visit } = this;
    this.isSearching = true;
    const product = await findRead(app, visit, withoutLabel(code), {
      overlay: `Consultando '${code}'`,
      unknown: "error",
      failed: `Não foi possível consultar item: ${code}`,
    });
    this.isSearching = false;
    if (!product) return;
    const refusal = priceRefusal(product);
    if (refusal) {
      await app.alertService.error(refusal);
      return;
    }
    const items = [...(params.exchangeData?.items ?? []), withoutReceipt(product)];
    await openItems(app, params, { items, showAddMoreItems: true });
  }
}
