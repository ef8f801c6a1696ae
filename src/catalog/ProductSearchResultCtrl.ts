import type { App } from "../app";
import { showrooming } from "../order/showrooming/showrooming";
import type { ScreenName } from "../shell/states";
import type { Visit } from "../shell/Visit";
import { AddRoad } from "./AddRoad";
import { completed } from "./completed";
import type { PaginationMetaData } from "./FavoriteService";
import { lookupInventory, openProductDetails, toggleFavorite } from "./productScreens";
import type { SaleInfo } from "./SaleInfo";

interface Params {
  prevState?: ScreenName;
  searchResult?: SaleInfo[];
  /** Only for a list with several pages. */
  paginationMetaData?: PaginationMetaData;
  pageTitle?: string;
  showGoBack: boolean;
}

/** A list of products to choose from: the result of a search, or the operator's favourites. */
export class ProductSearchResultCtrl {
  products: SaleInfo[];
  paginationMetaData: PaginationMetaData | undefined;
  readonly pageTitle: string;
  readonly showGoBack: boolean;
  private readonly prevState: ScreenName;
  private readonly addRoad: AddRoad;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    params: Params,
  ) {
    const { prevState = "calderine.productsearch" } = params;
    this.products = params.searchResult ?? [];
    this.paginationMetaData = params.paginationMetaData;
    this.pageTitle = params.pageTitle ?? "Produtos";
    this.showGoBack = params.showGoBack;
    this.prevState = prevState;
    this.addRoad = new AddRoad(app, visit, { prevState });
  }

  /** The number of products. On a list with pages, those of all pages. */
  get totalElementsCount(): number {
    return this.paginationMetaData?.totalCount ?? this.products.length;
  }

  goBack(): void {
    void this.app.utilService.navigateWithoutHistory(this.prevState);
  }

  addToCart(product: SaleInfo): void {
    void this.addRoad.addToCart(product);
  }

  async openDetail(product: SaleInfo): Promise<void> {
    const { app, prevState, visit } = this;
    await openProductDetails(app, visit, await this.asOfToday(product), { prevState });
  }

  /** Returns a favourite with its current price or, without an answer, with the old one: `AddRoad` asks again. */
  private async asOfToday(product: SaleInfo): Promise<SaleInfo> {
    const { busy, logService } = this.app;
    if (this.pageTitle !== "Favoritos") return product;
    try {
      return await this.visit.here(busy.during("Por favor, aguarde...", completed(this.app, product)));
    } catch (failure) {
      logService.error(failure);
      return product;
    }
  }

  lookupInventory(product: SaleInfo): Promise<void> {
    return lookupInventory(this.app, this.visit, product, this.prevState);
  }

  showrooming(product: SaleInfo): Promise<void> {
    return showrooming(this.app, this.visit, product);
  }

  async changePage(page: number): Promise<void> {
    if (this.pageTitle !== "Favoritos") return;
    const { busy, favoriteService } = this.app;
    const answer = await busy.during("Por favor, aguarde...", favoriteService.getFavorites(page));
    if (answer) this.show(answer.favoriteList, answer.paginationMetaData);
  }

  async toggleFavorite(product: SaleInfo): Promise<void> {
    await toggleFavorite(this.app, product);
    const { paginationMetaData, pageTitle } = this;
    this.app.favoriteService.adjustPaginationChange(paginationMetaData, pageTitle, (...page) =>
      this.show(...page),
    );
  }

  private show(products: SaleInfo[], paginationMetaData: PaginationMetaData): void {
    this.products = products;
    this.paginationMetaData = paginationMetaData;
  }
}
