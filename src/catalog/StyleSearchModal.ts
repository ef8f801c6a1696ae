import type { App } from "../app";
import type { PopupHandle } from "../shell/Popups";
import type { StyleInfo } from "./ProductService";

/** The window that leads from a style to one of its products, one property after another. */
export class StyleSearchModal {
  /** The property to choose now, and what there is to choose from. */
  definition = "";
  values: string[] = [];
  /** Those that fit all choices so far. */
  private products: NonNullable<StyleInfo["products"]> = [];
  private window?: PopupHandle<string>;

  constructor(
    private readonly app: App,
    readonly style: StyleInfo,
  ) {}

  /** The chosen product's code; nothing when there is none. The style loses each definition that is offered. */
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

  /** When there is nothing more to offer, the last offer stays. */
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
