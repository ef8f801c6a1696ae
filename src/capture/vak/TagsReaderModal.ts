import type { App } from "../../app";
import type { PopupHandle, PopupInput } from "../../shell/Popups";
import { KIT_SALE } from "../../shell/permissions";
import { Visit } from "../../shell/Visit";
import { CodeReader } from "../CodeReader";
import { VakTag } from "./VakTag";

/** Asks the operator to read the tags of the whole product: the internal tag, and every piece of a kit. */
export class TagsReaderModal {
  /** The pieces read so far. */
  readonly kitTagsRead: VakTag[] = [];
  /** Settles when all tags were read; without a value when the operator gives up. */
  readonly complete: PopupHandle<true>;

  constructor(
    private readonly app: App,
    private readonly opening: VakTag,
    private readonly totalItemsKit: number,
  ) {
    const { alertService, logService, platform, popups, screens } = app;
    logService.info(
      `Iniciando leitura de kit/interna para a etiqueta '${opening.fullTag}'. Total de ítens no kit: ${totalItemsKit}.`,
    );
    this.complete = popups.slideUp("views/product-search/tagsreader", this);
    const visit = new Visit(platform.clock);
    this.complete.then(() => visit.end());
    screens.current?.visit.onEnd(() => this.cancel());
    if (opening.isExternal())
      void alertService.info("Por favor, efetue a leitura da etiqueta interna do produto!");
    else void this.addPiece(opening);
    const camera = {
      inSizeCam: ["0/44/0/74", "2/64/2/148"],
      outSizeCam: ["275/44/0/128", "275/64/0/148"],
      inside: this,
    } as const;
    new CodeReader(app, visit, { camera }, (code) => this.read(code));
  }

  get readsKit(): boolean {
    return this.kitTagsRead.length > 0;
  }

  get title(): string {
    return this.readsKit
      ? `Leitura de Kit (${this.kitTagsRead.length}/${this.totalItemsKit})`
      : "Etiqueta Interna";
  }

  cancel(): void {
    this.complete.close();
  }

  typeInternalTag(): void {
    const { alertService, logService, popups } = this.app;
    logService.info("Exibindo popup de digitação de etiqueta interna.");
    const input: PopupInput = { type: "tel", label: "Código", value: "" };
    const take = () => {
      const refusal = input.value ? this.refusalOf(input.value) : undefined;
      if (!input.value) void alertService.warn("Informe um código de etiqueta interna!");
      else if (refusal) void alertService.error(refusal);
      else return { answer: input.value };
    };
    const popup = popups.show<string>({
      title: "Etiqueta Interna",
      input,
      buttons: [
        { text: "Cancelar", cancel: true },
        { text: "OK", main: true, onTap: take },
      ],
    });
    popup.then((code) => code && void this.accept(new VakTag(code)));
  }

  /** Sells the kit as it is, if the operator may do so or a supervisor allows it. */
  async goOnIncomplete(): Promise<void> {
    if (await this.app.userService.findAuthoriser(KIT_SALE, true)) this.complete.close(true);
  }

  private async read(code: string): Promise<void> {
    const refusal = this.refusalOf(code);
    if (refusal) await this.app.alertService.error(refusal);
    else await this.accept(new VakTag(code));
  }

  private refusalOf(code: string): string | undefined {
    const { sku } = this.opening;
    const tag = new VakTag(code);
    if (code.length !== VakTag.LENGTH) return `Código '${code}' não é uma etiqueta válida!`;
    if (tag.sku !== sku)
      return `Código do produto da etiqueta '${tag.sku}' é diferente da anterior '${sku}'!`;
    if (tag.isExternal()) return `Etiqueta lida '${code}' é uma etiqueta externa!`;
    if (!this.readsKit)
      return tag.isInternal() ? undefined : `Etiqueta lida '${code}' não é etiqueta interna!`;
    const isKnown = this.kitTagsRead.some(({ uniqueId }) => uniqueId === tag.uniqueId);
    return isKnown ? `Etiqueta '${code}' já foi lida!` : undefined;
  }

  private async accept(tag: VakTag): Promise<void> {
    if (this.totalItemsKit === 1) this.complete.close(true);
    else await this.addPiece(tag);
  }

  private async addPiece(tag: VakTag): Promise<void> {
    const { alertService, logService } = this.app;
    this.kitTagsRead.push(tag);
    if (this.kitTagsRead.length < this.totalItemsKit)
      return alertService.info("Por favor, efetue a leitura da etiqueta do próximo ítem!");
    logService.info(`Todos os ${this.totalItemsKit} ítens do kit foram lidos!`);
    this.complete.close(true);
  }
}
