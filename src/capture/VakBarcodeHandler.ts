import type { App } from "../app";
import { withoutLabel } from "../catalog/PartnerProductCode";
import type { BarcodeHandler } from "./BarcodeHandler";
import { TagsReaderModal } from "./vak/TagsReaderModal";
import { VakTag } from "./vak/VakTag";

/**
 * The edition "VAK". Here a code of 18 characters is a tag. It contains the product's code, and the piece that it is
 * on.
 */
export class VakBarcodeHandler implements BarcodeHandler {
  constructor(private readonly app: App) {
    app.logService.info("Inicializando VakBarcodeHandler.");
  }

  extractProductCode(barcode: string): string {
    const code = withoutLabel(barcode);
    return isTag(code) ? new VakTag(code).productCode : code;
  }

  async handleBarcode(barcode: string): Promise<string> {
    if (!isTag(barcode)) return barcode;
    const { busy, logService } = this.app;
    logService.info(`Etiqueta encontrada de código: ${barcode}!`);
    const tag = new VakTag(barcode);
    const { productCode } = tag;
    const count = this.searchProductTotalItemsKit(productCode);
    const totalItemsKit = await busy.during("Por favor, aguarde...", count);
    if (totalItemsKit === 1 && !tag.isExternal())
      logService.info("Tag não é externa e o total de ítens no kit é 1, não será exibido modal.");
    else if (!(await new TagsReaderModal(this.app, tag, totalItemsKit).complete))
      throw new Error("Leitura de etiquetas cancelada! Produto não será adicionado ao carrinho!");
    return productCode;
  }

  /** The number of pieces in the kit. */
  private async searchProductTotalItemsKit(productCode: string): Promise<number> {
    const { logService, productService } = this.app;
    try {
      const { additionalInfo } = (await productService.searchProductAdditionalInfo(productCode)) ?? {};
      const total = additionalInfo?.QTD_ITENS_KIT;
      if (!total) {
        logService.warn(
          `Não foram encontradas informações sobre a quantidade de ítens do produto '${productCode}'! Será assumido o valor 1!`,
        );
        return 1;
      }
      const count = Number.parseInt(total, 10);
      if (!(count >= 1)) throw new Error(`Total de ítens do produto inválido: ${total}`);
      return count;
    } catch (cause) {
      const trouble = `Não foi possível obter informações sobre a quantidade de ítens do produto '${productCode}'!`;
      logService.error(trouble);
      logService.error(cause);
      throw new Error(trouble);
    }
  }
}

function isTag(code: string): boolean {
  return code.length === VakTag.LENGTH;
}
