import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";
import type { VirtualCardLayout } from "./GiftCardService";

/** In milliseconds. The screen doesn't wait longer for pictures. */
const PATIENCE = 15_000;

/** Asks for the design of a virtual gift card. */
export class GiftCardThemeCtrl {
  layouts: VirtualCardLayout[] = [];
  /** The place of the design in view. */
  page = 0;
  private readonly pending = new Set<VirtualCardLayout>();
  private show = () => {};

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    void this.load();
  }

  /** Whether all pictures have loaded or failed to load. */
  get isReady(): boolean {
    return this.pending.size === 0;
  }

  /** A picture has loaded or failed to load. */
  finish(layout: VirtualCardLayout): void {
    this.pending.delete(layout);
    if (this.isReady) this.show();
  }

  async next(): Promise<void> {
    const { reference } = this.layouts[this.page] ?? {};
    if (reference === undefined) return;
    const giftCard = { imageRef: reference };
    await this.app.utilService.navigateWithoutHistory("calderine.giftcardaddvalue", { giftCard });
  }

  private async load(): Promise<void> {
    const { alertService, busy, utilService } = this.app;
    const none = "Imagens de Cartão Presente virtual não encontradas.";
    const failed = "Não foi possível ao recarregar imagens de Cartão Presente virtual.";
    try {
      const loading = this.visit.orEnd(this.loadLayouts());
      const message = await this.visit.here(busy.during("Carregando imagens. Aguarde...", loading));
      if (this.layouts.length) return;
      await this.visit.here(alertService.error(message || none));
    } catch (failure) {
      await this.visit.here(alertService.restError(failure, failed));
    }
    await utilService.navigateWithoutHistory("calderine.giftcardmenu");
  }

  /** Loads the designs and their pictures. When there are none, returns the reason, if the provider gives one. */
  private async loadLayouts(): Promise<string | undefined> {
    const { layouts, message } = await this.app.giftCardService.queryVirtualCardLayouts();
    this.layouts = layouts;
    for (const layout of layouts) this.pending.add(layout);
    if (layouts.length)
      await new Promise<void>((resolve) => {
        this.show = resolve;
        this.visit.after(PATIENCE, () => {
          this.pending.clear();
          resolve();
        });
      });
    return message;
  }
}
