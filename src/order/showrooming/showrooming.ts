import type { App } from "../../app";
import type { SaleInfo } from "../../catalog/SaleInfo";
import { MathUtils } from "../../foundation/MathUtils";
import type { Visit } from "../../shell/Visit";
import type { FreightItem } from "../FreightService";
import { type FreightSearch, searchFreight } from "./searchFreight";

/** Sells a product that is delivered or picked up elsewhere. For the first one of a sale, the customer is asked how. */
export async function showrooming(app: App, visit: Visit, product: SaleInfo): Promise<void> {
  const { alertService, cartService, utilService } = app;
  const { productDescription: name, weight } = product;
  if (!(Number(weight) > 0))
    await alertService.error("Showrooming não pode ser efetuado pois o item possui o peso inválido!");
  // The freight of a loaded order is already settled.
  else if (cartService.cart.orderRetrieved)
    await alertService.error("Há um pedido no carrinho. Inclua este produto em uma nova venda.");
  else if (cartService.hasShowrooming())
    await showFreight(app, visit, product, {
      waiting: `Consultando lojas disponíveis para retirada do produto: '${name}'...`,
      delivery: (zipCode) => [
        `Consultando opções de entrega para o CEP: '${zipCode}'...`,
        `Nenhuma opção de entrega disponível para o produto: '${name}', no CEP: '${zipCode}'.`,
      ],
    });
  else await utilService.navigateWithoutHistory("calderine.showroomingzipcode", { currentItem: product });
}

/** Searches how this product can get to the customer, and shows the result. */
export async function showFreight(
  app: App,
  visit: Visit,
  product: SaleInfo,
  { waiting, delivery }: Pick<FreightSearch, "delivery"> & { waiting: string },
): Promise<void> {
  const { alertService, cartService, utilService } = app;
  const { productDescription: name, quantitySold = 1, unitValue = 0 } = product;
  const freightQuote = await searchFreight(app, visit, {
    orderValue: MathUtils.add(cartService.cart.totalValue, MathUtils.multiply(unitValue, quantitySold)),
    items: [oneOf(product)],
    pickup: [waiting, `Não foram encontradas lojas próximas disponíveis para entregar o produto: '${name}'.`],
    delivery,
    onNoWay: (reason) => void alertService.info(reason),
  });
  const params = { currentItem: product, freightQuote };
  if (freightQuote)
    await utilService.navigateWithoutHistory("calderine.showroomingitemfreightdetails", params);
}

/** One unit of the product, as a freight search needs it. Before a product is in the sale, its quantity doesn't count. */
export function oneOf({ productCode: sku, unitValue: price = 0, weight }: SaleInfo): FreightItem {
  return { sku, quantity: 1, price, weight };
}
