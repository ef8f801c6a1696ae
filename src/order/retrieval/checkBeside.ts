import type { App } from "../../app";
import { atOtherPrice, writtenPrice } from "../../cart/service/addItem";
import { isSameDocument } from "../../foundation/documents";
import { piecesOf } from "../../foundation/values";
import type { Order, OrderLine } from "../Order";

/** Throws with the reason when the order doesn't fit to the cart, or to other orders that are loaded with it. */
export function checkBeside(app: App, order: Order, beside: Order[]): void {
  const refusal =
    originRefusal(app, order) ?? priceRefusal(app, order, beside) ?? customerRefusal(app, order, beside);
  if (refusal) throw new Error(refusal);
}

/** The systems whose orders can't be loaded here, each with the message for the operator. */
export function unloadableOriginSystems({ configService }: App): { key: string; errorMessage?: string }[] {
  const pairs = piecesOf(configService.config.business.unloadable_origin_systems ?? "", ";").filter(Boolean);
  return pairs.map((pair) => {
    const [key = "", errorMessage] = piecesOf(pair, "=");
    return { key, errorMessage };
  });
}

function originRefusal(app: App, { originSystem }: Order): string | undefined {
  const origin = unloadableOriginSystems(app).find(({ key }) => key === originSystem);
  return (
    origin && (origin.errorMessage || `Não é permitido o resgate para o Sistema de Origem '${origin.key}`)
  );
}

/** Refuses an order with a product that has another price in the cart or in the other orders. */
function priceRefusal({ cartService }: App, { fiscalItems }: Order, beside: Order[]): string | undefined {
  const firstAmong = (lines: OrderLine[]) =>
    fiscalItems.map((line) => atOtherPrice(line, lines)).find((line) => line);
  const inCart = firstAmong(cartService.cart.fiscalItems);
  if (inCart)
    return `Pedido não pode ser resgatado. Existe um produto com preço diferente do atual no carrinho: Código: '${inCart.productCode}', valor no carrinho: ${writtenPrice(inCart)}!`;
  const inOther = firstAmong(beside.flatMap((order) => order.fiscalItems));
  if (inOther)
    return `Pedido não pode ser resgatado. Existe um produto com preço diferente de um dos pedidos já resgatados no carrinho: Código: '${inOther.productCode}', valor no outro pedido: ${writtenPrice(inOther)}!`;
  return undefined;
}

function customerRefusal(
  { cartService, configService }: App,
  order: Order,
  beside: Order[],
): string | undefined {
  const { allow_different_customers_on_orders, multiple_orders_enabled } = configService.config.business;
  if (allow_different_customers_on_orders !== false) return undefined;
  const inCart = documentOf(cartService.cart);
  const wanted = documentOf(order);
  if (inCart && !isSameDocument(inCart, wanted))
    return `CPF identificado '${inCart}' difere do pedido '${wanted}'!`;
  const other =
    multiple_orders_enabled === true && beside.find((each) => !isSameDocument(documentOf(each), wanted));
  if (!other) return undefined;
  return `CPF do pedido a ser resgatado '${wanted}' difere de um dos pedidos adicionados. Pedido '${other.orderNumber}', CPF: '${documentOf(other)}'!`;
}

function documentOf({ customer }: Pick<Order, "customer">): string | null {
  return customer?.document || null;
}
