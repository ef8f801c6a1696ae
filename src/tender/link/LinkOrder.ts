import type { App } from "../../app";
import type { Digits } from "../../foundation/BaseConfig";
import { isRefusal } from "../../foundation/failures";
import { localTime } from "../../foundation/json";
import { cloneObject } from "../../foundation/values";
import { checkUnchanged } from "../../order/changes";
import { fieldsFor } from "../../order/fields";
import { linkPayment } from "../../order/linkRules";
import { loadedOrders, originalOrders } from "../../order/loadedOrders";
import { freightInfo, newOrder, showroomingOrder, storeDelivery } from "../../order/newOrder";
import type { Order, OrderPayment } from "../../order/Order";
import { type OrderRequest, REPEAT_AFTER } from "../../order/OrderRequest";

/** The order that a link pays. It is made from the sale, unless the sale was loaded from an order. */
export class LinkOrder {
  /** The order in its current state at the back office. */
  order: Order | undefined;
  /** The order as it was loaded into the sale. */
  readonly before: Order | undefined;
  /** The orders that `before` was merged from. */
  private readonly parts: Order[];
  private saving: Promise<Order> | undefined;
  /** The loaded order after its last change, which may have failed. */
  private changed: Order | undefined;
  /** Kept from the beginning: when the order is given up, another sale may be open. */
  private readonly request: OrderRequest;

  constructor(private readonly app: App) {
    const { cart } = app.cartService;
    [this.before] = loadedOrders(cart);
    this.parts = originalOrders(cart).filter((order) => order !== this.before);
    this.request = app.orderService.request;
  }

  /** Saves the order, with the link among its payments. The sale itself does not change. */
  async save(payment: Pick<OrderPayment, "paymentValue"> & Partial<OrderPayment>): Promise<Order> {
    const { cartService, orderService, paymentService } = this.app;
    const { cart } = cartService;
    if (cartService.hasAttachedServices())
      throw new Error(
        "Garantias e seguros não podem ser incluídos em um pedido. Remova-os do carrinho ou escolha outra forma de pagamento.",
      );
    const link = {
      type: "SaleGenericPayment",
      paymentSequence: paymentService.payments.length,
      paymentCodeMethod: "PAYMENT_LINK",
      installments: [],
      mandatoryMethod: true,
      ...payment,
    };
    const sale = { ...cart, salePayments: [...cart.salePayments, link] };
    const soldHere = storeDelivery(this.app);
    const { before } = this;
    const freight = cartService.hasShowrooming() ? cart.showroomingInfo.freightSelected : undefined;
    if (!before && freight) {
      const order = showroomingOrder(sale, "PAYMENT", soldHere, freight);
      this.saving = orderService.reserveAndCreate(order, freightInfo(freight));
    } else {
      // Lines of a loaded order keep their way of delivery.
      const order = newOrder(sale, "PAYMENT", before ? undefined : soldHere);
      for (const line of order.fiscalItems) line.deliveryOption ??= soldHere;
      this.saving = before
        ? this.update(before, order, payment.paymentAuthorizationNSU)
        : orderService.create(order);
    }
    this.order = await this.saving;
    return this.order;
  }

  /**
   * Whether the order has the link with this number, even if `save` got no answer. Returns undefined when the back
   * office doesn't answer. Fails when a loaded order was paid in another way meanwhile.
   */
  async has(link: string): Promise<boolean | undefined> {
    const { app, before } = this;
    const search = before ? app.orderService.current(before) : this.request.find();
    const order = await search.catch(() => null);
    if (order === null) return undefined;
    if (`${order && linkPayment(order)?.paymentAuthorizationNSU}` !== link) {
      if (order && before) checkUnchanged(order, before);
      return false;
    }
    this.order = order;
    return true;
  }

  /**
   * Restores a loaded order, or cancels one that was made here, by `goes`. Never fails: this is repeated in the
   * background until the back office agrees or refuses. Otherwise the order would keep payments that the customer has
   * back.
   */
  async giveUp(goes: (order: Order) => Promise<Order>, isAgain = false): Promise<void> {
    const { logService, orderService, platform } = this.app;
    if (!this.saving) return;
    const { before } = this;
    const cancel = async (order: Order) => {
      logService.info(`Solicitando cancelamento do Pedido '${order.orderNumber}'...`);
      await goes(order);
      logService.info(`Pedido com link de Pagamento de número "${order.orderNumber}" foi Cancelado.`);
    };
    try {
      const order = await this.saving.catch(() => undefined);
      if (before) {
        // The order may not have had these lists at all. Without them, the back office would keep the new ones.
        const lists = { discounts: [], nonFiscalItems: [], orderPayments: [] };
        if (this.changed && (!isAgain || (await this.canRestore(this.changed))))
          await orderService.update({ ...lists, ...cloneObject(before) });
      } else await this.request.giveUp(cancel, order, true);
    } catch (failure) {
      logService.error("Não foi possível reverter ou cancelar o pedido.", failure);
      // The cancellation of an order that was made here is repeated by its request.
      if (before && !isRefusal(failure))
        platform.clock.after(REPEAT_AFTER, () => void this.giveUp(goes, true));
    }
  }

  /** Whether the loaded order can still be restored: since then it may have been paid, or got another link. */
  private async canRestore(changed: Order): Promise<boolean> {
    if (![this.before, changed].every((order) => this.request.canGoLater(order))) return false;
    const now = await this.app.orderService.current(changed);
    const own = linkPayment(this.order ?? changed)?.paymentAuthorizationNSU;
    return now?.status === "PAYMENT" && `${linkPayment(now)?.paymentAuthorizationNSU ?? own}` === `${own}`;
  }

  /** Updates the loaded order, unless another till has changed it since. */
  private async update(before: Order, sale: Order, link: Digits | undefined): Promise<Order> {
    const { orderService } = this.app;
    const now = await orderService.current(before);
    // The order has this link already: only the answer was lost.
    if (now && link && linkPayment(now)?.paymentAuthorizationNSU === link) return now;
    if (now) checkUnchanged(now, before);
    for (const part of this.parts) {
      const current = await orderService.current(part);
      if (current) checkUnchanged(current, part, true);
    }
    this.changed = this.withSale(before, sale);
    await this.app.heldStock.leaves(before, sale.fiscalItems);
    return orderService.update(this.changed);
  }

  /** The loaded order with the fields that the sale knows better. */
  private withSale(before: Order, sale: Order): Order {
    const { orderPayments } = sale;
    const changed: Order = {
      ...cloneObject(before),
      orderDate: before.orderDate || localTime(this.app.platform.clock.now()),
      orderPayments,
      status: sale.status,
    };
    const known = fieldsFor("always").map((field) => [field, sale[field as keyof Order]]);
    return Object.assign(changed, Object.fromEntries(known));
  }
}
