import type { SaleInfo } from "../../catalog/SaleInfo";
import type { HttpResponse } from "../../foundation/HttpService";
import type { CartItem, LineSource } from "../CartItem";
import type { CartService } from "../CartService";
import { NothingAddedError } from "../domainErrors";
import type { Refusal } from "./addItem";

/**
 * Puts a chosen product into the sale, and gives its line: for a kit that of the member with the kit's own code, if
 * there is one. Fails with a `NothingAddedError` once the operator has read why.
 */
export async function doAddToCart(this: CartService, product: LineSource): Promise<CartItem | undefined> {
  const sale = this.cart.fiscalItems;
  const isKit = product.productType === "GROUP" || product.productType === "BUNDLE";
  const found = isKit ? await membersOf(this, product) : await this.checkInjectItemBatch(product);
  // What was asked for in one sale does not arrive in the next.
  if (this.cart.fiscalItems !== sale) throw new NothingAddedError();
  return Array.isArray(found) ? addKit(this, product, found) : add(this, found);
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

function addKit(service: CartService, kit: LineSource, members: SaleInfo[]): CartItem | undefined {
  const { app } = service;
  // A repeated kit joins the lines of the first one only where quantities are multiplied.
  const multiplied = app.configService.config.business.item_multiplication_enabled === true;
  const groupCode = multiplied ? kit.productCode : app.platform.clock.now().getTime();
  const { quantitySold, itemUuid, epcTag, inventory, nonFiscalItems } = kit;
  // Without a line of its own, the kit's alarm tag is the first one's: it is silenced, and not sold again.
  // Its service plans go there, too.
  const tagged = members.find(({ productCode }) => productCode === kit.productCode) ?? members[0];
  let kitLine: CartItem | undefined;
  let count = 0;
  for (const member of members) {
    const product = { ...member, groupCode, quantitySold };
    const isKit = member.productCode === kit.productCode;
    if (isKit) Object.assign(product, { itemUuid, inventory });
    if (member === tagged) Object.assign(product, { epcTag }, nonFiscalItems && { nonFiscalItems });
    service.addItem(
      product,
      (line) => {
        count++;
        if (isKit) kitLine = line;
      },
      ({ message }) => void app.alertService.error(message),
    );
  }
  if (!count) throw new NothingAddedError();
  return kitLine;
}

async function membersOf({ app }: CartService, kit: SaleInfo): Promise<SaleInfo[]> {
  const { alertService, busy, productService } = app;
  try {
    const search = productService.search({ groupCode: kit.productCode });
    const { items } = await busy.during("Consultando itens. Aguarde...", search);
    if (!items.length) throw new Error(`O produto '${kit.productDescription}' não tem itens cadastrados.`);
    return items;
  } catch (failure) {
    if (!hasLeft(failure)) await alertService.restError(failure, "Não foi possível consultar os itens.");
    throw new NothingAddedError();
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

/** The operator is on another screen by now, and is told nothing. */
function hasLeft(failure: unknown): boolean {
  return (failure as Partial<HttpResponse> | undefined)?.config?.responseCanceled === true;
}
