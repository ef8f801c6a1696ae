import type { App } from "../app";
import type { PopupHandle } from "../shell/Popups";
import type { StyleInfo } from "./ProductService";

/** The window in which the operator chooses a product of a style, by one property after the other. */
export class StyleSearchModal {
  /** The property to choose now. The next field has its possible values. */
  definition = "";
  values: string[] = [];
  /** The products that fit all choices so far. */
  private products: NonNullable<StyleInfo["products"]> = [];
  private window?: PopupHandle<string>;

  constructor(
    private readonly app: App,
    readonly style: StyleInfo,
  ) {}

  /** Returns the code of the chosen product, if any. The style loses each definition that was offered. */
  async open(): Promise<string | undefined> {
    const { name, definitions, products } = this.style;
    if (!name || !definitions?.length || !products?.length) {
      this.app.alertService.error("Dados dos modelos inválidos!");
      return;
    }
    this.products = products;
    this.offerNext();
    if (!this.values.length) return;
    this.window = this.app.popups.slideUp("views/components/style/style-search-modal", this);
    return this.window;
  }

  chooseItem(value: string): void {
    const { logService } = this.app;
    const { definition } = this;
    logService.info(`[StyleSearchModal] Característica escolhida: ${definition} = ${value}.`);
    this.products = this.products.filter(({ specs }) => specs?.[definition] === value);
    const [product, ...others] = this.products;
    if (!product || others.length) {
      this.offerNext();
      return;
    }
    logService.info(`[StyleSearchModal] Produto escolhido: ${product.productCode}`);
    this.window?.close(product.productCode);
  }

  close(): void {
    this.window?.close();
  }

  /** Offers the next property. If there is none, the last choice stays on the screen. */
  private offerNext(): void {
    const { alertService } = this.app;
    const definition = this.style.definitions?.shift();
    if (definition === undefined) {
      alertService.error("Nenhuma outra característica encontrada e existem múltiplos produtos!");
      return;
    }
    const values = this.products.flatMap(({ specs }) => specs?.[definition] ?? []);
    if (!values.length) {
      alertService.error(`Não foram encontrados valores para a definição ${definition}!`);
      return;
    }
    this.definition = definition;
    this.values = [...new Set(values)].sort();
  }
}
