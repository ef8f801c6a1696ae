import type { App } from "../../app";
import type { Digits } from "../../foundation/BaseConfig";
import { localTime } from "../../foundation/json";
import { cloneObject } from "../../foundation/values";
import { loadedOrder } from "../../order/cartToOrder";
import { checkUnchanged } from "../../order/changes";
import { fieldsFor } from "../../order/fields";
import { linkPayment } from "../../order/linkRules";
import { freightInfo, newOrder, showroomingOrder, storeDelivery } from "../../order/newOrder";
import type { Order, OrderPayment } from "../../order/Order";
import { type OrderRequest, withoutStock } from "../../order/OrderRequest";

/** The order that a link pays: made of the sale, or the one that the sale was loaded from. */
export class LinkOrder {
  /** As the back office has it. */
  order: Order | undefined;
  /** As it was loaded. */
  readonly before: Order | undefined;
  private saving: Promise<Order> | undefined;
  /** The loaded order isn't as before, or may not be. */
  private isChanged = false;
  /** The sale may be another one when this is given up. */
  private readonly request: OrderRequest;

  constructor(private readonly app: App) {
    this.before = loadedOrder(app.cartService.cart);
    this.request = app.orderService.request;
  }

  /** With the link among its payments; the sale itself stays as it is. */
  async save(payment: Pick<OrderPayment, "paymentValue"> & Partial<OrderPayment>): Promise<Order> {
    const { cartService, orderService, paymentService } = this.app;
    const { cart } = cartService;
    if (cartService.hasAttachedServices())
      throw new Error(
        "Garantias e seguros não vão para o pedido. Remova-os do carrinho ou escolha outra forma de pagamento.",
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
      // What the order tells of them stays.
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
   * Whether it has the link with this number by now, also when nobody had answered `save`; nothing while nobody can tell.
   * Fails for a loaded order that was paid otherwise meanwhile.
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

  /** The loaded order is as before; one that was made here goes, in this way. Never fails. */
  async giveUp(goes: (order: Order) => Promise<Order>): Promise<void> {
    const { logService, orderService } = this.app;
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
        if (this.isChanged) await orderService.update(cloneObject(before));
      } else if (order) await cancel(withoutStock(order));
      else await this.request.giveUp(cancel);
    } catch (failure) {
      logService.error("Não foi possível reverter ou cancelar o pedido.", failure);
    }
  }

  /** Not over what another till has done with it since it was loaded. */
  private async update(before: Order, sale: Order, link: Digits | undefined): Promise<Order> {
    const { orderService } = this.app;
    const now = await orderService.current(before);
    // It has this link already: only the answer was lost.
    if (now && link && linkPayment(now)?.paymentAuthorizationNSU === link) return now;
    if (now) checkUnchanged(now, before);
    this.isChanged = true;
    return orderService.update(this.changed(before, sale));
  }

  /** With what the sale knows better. */
  private changed(before: Order, sale: Order): Order {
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
