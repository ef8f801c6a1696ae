import type { App } from "../app";
import type { PopupHandle } from "../shell/Popups";
import type { ScreenName } from "../shell/states";
import type { Visit } from "../shell/Visit";
import { AddRoad } from "./AddRoad";
import type { ProductInventory, StoreInfo } from "./ProductService";
import { type SaleInfo, startingQuantity } from "./SaleInfo";

/** What a store has of the product, and how often the operator takes it from there. */
interface StockRow {
  store: StoreInfo;
  availableQuantity: number;
  quantitySold: number;
}

/** The window with a product's stock in all stores. From there it is sold for one of them, which hands it over. */
export class StockWindow {
  readonly rows: StockRow[] = [];
  /** Of a product that is sold in packages, what one holds. */
  readonly step: number;
  private readonly window: PopupHandle<void>;
  private readonly road: AddRoad;

  constructor(
    readonly app: App,
    readonly product: SaleInfo,
    inventories: ProductInventory[],
    visit: Visit,
    private readonly prevState: ScreenName,
  ) {
    this.step = startingQuantity(product);
    this.road = new AddRoad(app, visit, { prevState, isOneOfMany: true });
    for (const inventory of inventories) {
      const { availableQuantity = 0, store } = inventory;
      if (availableQuantity > 0 && store?.number)
        this.rows.push({ store, availableQuantity, quantitySold: this.step });
      else app.logService.warn("Estoque retornado inválido e não será adicionado: ", inventory);
    }
    this.window = app.popups.slideUp("views/productinventoryresult", this);
  }

  /** All of one sale comes from one store. */
  get currentDestinationStoreNumber() {
    const { cartService } = this.app;
    return cartService.hasItems() ? cartService.cart.destinationStoreNumber : undefined;
  }

  close(): void {
    this.window.close();
  }

  openStoreInfoModal(store: StoreInfo): void {
    const window = this.app.popups.slideUp("views/storeinfo", { store, close: () => window.close() });
  }

  canAdd({ availableQuantity, quantitySold, store }: StockRow): boolean {
    const { currentDestinationStoreNumber: chosen } = this;
    return quantitySold <= availableQuantity && (!chosen || chosen === store.number);
  }

  /**
   * One after another, until the sale refuses one: the operator then knows why. What the own store sells is asked about as
   * everywhere else; another store does that when it hands the product over.
   */
  async addExternalItemToCart({ quantitySold, store }: StockRow): Promise<void> {
    const { app, prevState, road } = this;
    const { alertService, cartService, snackbar, utilService } = app;
    const product = { ...this.product, quantitySold: this.step };
    const isOwn = `${store.number}` === `${cartService.cart.storeNumber}`;
    const add = () =>
      isOwn
        ? road.addToCart({ ...product })
        : cartService.addItem(product, undefined, ({ message }) => alertService.error(message), store.number);
    const packages = Math.round(quantitySold / this.step);
    let count = 0;
    while (count < packages && (await add())) count++;
    if (!count) return;
    this.close();
    void snackbar.show({ message: `Adicionado ao carrinho: ${product.productDescription}` });
    await utilService.navigateWithoutHistory(prevState);
  }
}
