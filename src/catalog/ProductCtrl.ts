import type { App } from "../app";
import { CodeReader } from "../capture/CodeReader";
import { tellUnread } from "../capture/tellUnread";
import { SALE_BY_STYLE } from "../shell/permissions";
import type { Visit } from "../shell/Visit";
import type { StyleInfo } from "./ProductService";
import type { SaleInfo } from "./SaleInfo";
import { StyleSearchModal } from "./StyleSearchModal";

/** The rules for selling by style, as the back office stores them. */
const NOT_ALLOWED = 2;
const REQUIRES_PERMISSION = 3;

/** The text that the operator has typed to find a product. At most one field has text. */
export interface ProductSearchParams {
  automationCode: string;
  productDescription: string;
  styleCode: string;
  /** The IMEI or ICCID of one unit. */
  productId: string;
}

/** The search for products. It opens the detail of a single product, or a list of several. */
export class ProductCtrl {
  productSearchParams = emptyFields();
  private readonly reader: CodeReader;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    void app.screens.prepare("calderine.productsearchresult", "calderine.productdetail");
    // A scanner that types works wherever the focus is.
    this.reader = new CodeReader(app, visit, { keys: true }, async (code) => {
      if (!code) return;
      this.productSearchParams = { ...emptyFields(), automationCode: code };
      await this.search();
    });
    tellUnread(app, visit, this.reader);
  }

  /** Whether the field is locked, because another one has text. */
  isShut(field: keyof ProductSearchParams): boolean {
    return Object.entries(this.productSearchParams).some(([name, text]) => name !== field && text !== "");
  }

  /** True while there is too little text for a search. */
  validateFields(): boolean {
    const { automationCode, productDescription, styleCode, productId } = this.productSearchParams;
    return !automationCode && !styleCode && !productId && productDescription.length < 3;
  }

  async doSearch(): Promise<void> {
    // Nobody sees the blanks of a code that was pasted.
    const typed = Object.entries(this.productSearchParams).map(([name, text]) => [name, text.trim()]);
    Object.assign(this.productSearchParams, Object.fromEntries(typed));
    if (!this.validateFields() && !this.app.busy.text) await this.reader.rest(() => this.search());
  }

  openSearchBarcode(): void {
    void this.app.utilService.navigateWithoutHistory("calderine.barcode");
  }

  /** Ends when the operator has read what it tells him: only then the next code is searched. */
  private async search(): Promise<void> {
    const { automationCode, productDescription, styleCode, productId } = this.productSearchParams;
    try {
      if (productDescription) await this.dosummarySearchByDescription(productDescription);
      else if (productId) await this.searchByUniqueIdentifier(productId);
      else if (styleCode) await this.searchByStyle(styleCode);
      else await this.searchByCode(automationCode);
    } catch (failure) {
      this.app.logService.error("Erro consultando produtos no servidor: ", failure);
      await this.app.alertService.restError(failure, "Erro consultando produtos no servidor!");
    }
  }

  private async dosummarySearchByDescription(description: string): Promise<void> {
    const { items } = await this.wait(this.app.productService.summarySearch(description));
    await this.showResult(items);
  }

  private async searchByUniqueIdentifier(productId: string): Promise<void> {
    const { alertService, cartService, productService } = this.app;
    const isSold = ({ itemUuid }: SaleInfo) => itemUuid?.type === "IMEI" && itemUuid.value === productId;
    if (cartService.cart.fiscalItems.some(isSold))
      return alertService.error(`Já existe um item com o código  [${productId}] no carrinho.`);
    const stock = await this.wait(productService.lookupByUUID(productId));
    const unit = stock?.productInventories?.[0];
    const search = unit && productService.fetch(unit.productCode, { value: unit.uuid ?? productId });
    const product = search && (await this.wait(search));
    const itemUuid = { type: product?.uuidInfo?.type ?? "IMEI", value: productId };
    await this.showResult(product ? [{ ...product, itemUuid }] : []);
  }

  private async searchByStyle(styleCode: string): Promise<void> {
    const { alertService, logService, productService } = this.app;
    const style = await this.wait(productService.searchStyleInfo(styleCode));
    if (!style) return alertService.error("Informações de modelo não retornadas!");
    logService.debug(style);
    const saleRule = style.additionalInfo?.IND_PERMITE_VENDA_MODELO;
    const rule = saleRule ? Number.parseInt(saleRule, 10) : REQUIRES_PERMISSION;
    logService.info(`Modelo ${styleCode} (${style.name}) com autorização tipo ${rule}.`);
    if (rule === NOT_ALLOWED)
      return alertService.warn(`Produto de código '${styleCode}' não pode ser vendido por modelo!`);
    if (rule === REQUIRES_PERMISSION && !(await this.requireSaleByStylePermission())) return;
    await this.chooseByStyle(style);
  }

  private async requireSaleByStylePermission(): Promise<boolean> {
    return Boolean(await this.visit.here(this.app.userService.findAuthoriser(SALE_BY_STYLE, true)));
  }

  private async chooseByStyle(style: StyleInfo): Promise<void> {
    const productCode = await this.visit.here(new StyleSearchModal(this.app, style).open());
    if (!productCode) return;
    this.app.logService.info(`Produto por modelo escolhido: ${productCode}.`);
    const product = await this.wait(this.app.productService.fetch(productCode));
    await this.showResult(product ? [{ ...product, soldByStyle: true }] : []);
  }

  private async searchByCode(code: string): Promise<void> {
    const { customBarcodeHandler, logService, productService } = this.app;
    const search = productService.search({ code: customBarcodeHandler.extractProductCode(code) });
    const { items } = await this.wait(search);
    logService.info(`Product Search result: ${items.map(({ productCode }) => productCode).join(", ")}`);
    await this.showResult(items, code);
  }

  /** Shows the products that were found. If `code` has rules of its own, it must allow to open a single product. */
  private async showResult(items: SaleInfo[], code?: string): Promise<void> {
    const { app, visit } = this;
    this.productSearchParams = emptyFields();
    const [product, ...others] = items;
    const prevState = "calderine.productsearch";
    if (!product) {
      await app.alertService.warn("Nenhum produto foi encontrado com o filtro informado!");
    } else if (others.length) {
      await app.utilService.navigateWithoutHistory("calderine.productsearchresult", {
        searchResult: items,
        prevState,
      });
    } else {
      if (code) await visit.here(app.customBarcodeHandler.handleBarcode(code));
      await app.utilService.navigateWithoutHistory("calderine.productdetail", {
        currentItem: product,
        prevState,
      });
    }
  }

  private wait<T>(answer: Promise<T>): Promise<T> {
    return this.visit.here(this.app.busy.during("Por favor, aguarde...", answer));
  }
}

function emptyFields(): ProductSearchParams {
  return { automationCode: "", productDescription: "", styleCode: "", productId: "" };
}
