import { isKit, type SaleInfo } from "../../catalog/SaleInfo";
import { hasLeft } from "../../catalog/units";
import type { CartItem, LineSource } from "../CartItem";
import type { CartService } from "../CartService";
import { NothingAddedError } from "../domainErrors";
import type { Refusal } from "./addItem";
import { addKit } from "./addKit";

/**
 * Puts a chosen product into the sale, and gives its line: for a kit that of the member with the kit's own code, if
 * there is one. Fails with a `NothingAddedError` once the operator has read why.
 */
export async function doAddToCart(this: CartService, product: LineSource): Promise<CartItem | undefined> {
  // Else it would join an order's lines, and leave the sale with them.
  this.undoOrderCartItems();
  if (isKit(product)) return addKit(this, product);
  const sale = this.cart.fiscalItems;
  const found = await this.checkInjectItemBatch(product);
  // What was asked for in one sale does not arrive in the next.
  if (this.cart.fiscalItems !== sale) throw new NothingAddedError();
  return add(this, found);
}

/** Asks for the batch of a product that needs one. Fails like `doAddToCart`. */
export async function checkInjectItemBatch(this: CartService, product: SaleInfo): Promise<SaleInfo> {
  if (product.batchCodeRequired !== true) return product;
  const { alertService } = this.app;
  const batchCode = await alertService.prompt("Lote ", undefined, "text", "Informe o lote do produto");
  if (batchCode === "") await alertService.error("Lote inválido!");
  if (!batchCode) throw new NothingAddedError();

  const doubt = await batchDoubt(this, product, batchCode);
  if (doubt && !(await alertService.confirm(`${doubt} Deseja continuar?`))) throw new NothingAddedError();
  product.batchCode = batchCode;
  return product;
}

/** Nothing when the back office knows the batch. */
async function batchDoubt({ app }: CartService, { productCode }: SaleInfo, batchCode: string) {
  const { storeNumber } = app.configService.config;
  try {
    const { validated } = await app.busy.during(
      "Consultando lote do produto. Aguarde...",
      app.productService.batchValidation({ storeNumber, productCode, batchCode }),
    );
    return validated === true ? undefined : "Lote não encontrado para os dados informados!";
  } catch (failure) {
    if (hasLeft(failure)) throw new NothingAddedError();
    app.logService.error(failure);
    return "Falha na comunicação com o serviço de lote!";
  }
}

async function add(service: CartService, product: SaleInfo): Promise<CartItem> {
  const outcome: { line?: CartItem; refusal?: Refusal } = {};
  service.addItem(
    product,
    (line) => {
      outcome.line = line;
    },
    (refusal) => {
      outcome.refusal = refusal;
    },
  );
  if (outcome.refusal) await service.app.alertService.error(outcome.refusal.message);
  if (!outcome.line) throw new NothingAddedError();
  return outcome.line;
}
