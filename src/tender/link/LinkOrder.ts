import type { App } from "../../app";
import { mayHaveHappened } from "../../foundation/failures";
import { localTime } from "../../foundation/json";
import { cloneObject } from "../../foundation/values";
import { loadedOrder } from "../../order/cartToOrder";
import { freightInfo, newOrder, showroomingOrder, storeDelivery } from "../../order/newOrder";
import type { Order, OrderPayment } from "../../order/Order";

/** The order that a link pays: made of the sale, or the one that the sale was loaded from. */
export class LinkOrder {
  /** As the back office has it. */
  order: Order | undefined;
  /** As it was loaded. */
  readonly before: Order | undefined;
  private saving: Promise<Order> | undefined;
  /** The sale's number, under which the order was made. */
  private nsu = 0;

  constructor(private readonly app: App) {
    this.before = loadedOrder(app.cartService.cart);
  }

  /** With the link among its payments; the sale itself stays as it is. */
  async save(payment: Pick<OrderPayment, "paymentValue"> & Partial<OrderPayment>): Promise<Order> {
    const { cartService, orderService, paymentService } = this.app;
    const { cart } = cartService;
    // Orders have no warranties: the link would charge them, and nobody would sell them.
    if (cart.fiscalItems.some(({ nonFiscalItems }) => nonFiscalItems?.length))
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
    this.nsu = cart.nsu;
    const sale = { ...cart, salePayments: [...cart.salePayments, link] };
    const soldHere = storeDelivery(this.app);
    const { before } = this;
    const freight = cartService.hasShowrooming() ? cart.showroomingInfo.freightSelected : undefined;
    if (!before && freight) {
      const order = showroomingOrder(sale, "PAYMENT", soldHere, freight);
      this.saving = orderService.reserveAndCreate(order, freightInfo(freight));
    } else {
      const order = newOrder(sale, "PAYMENT", soldHere);
      this.saving = before ? orderService.update(this.changed(before, order)) : orderService.create(order);
    }
    this.order = await this.saving;
    return this.order;
  }

  /** The loaded order is as before; one that was made here goes, in this way. Never fails. */
  async giveUp(goes: (order: Order) => Promise<Order>): Promise<void> {
    const { logService, orderService } = this.app;
    if (!this.saving) return;
    const { before } = this;
    try {
      const order = await this.saving.catch((failure) => {
        // It may have been made, or changed, though nobody answered.
        return !before && mayHaveHappened(failure) ? this.find() : undefined;
      });
      if (before) await orderService.update(cloneObject(before));
      if (before || !order) return;
      logService.info(`Solicitando cancelamento do Pedido '${order.orderNumber}'...`);
      // An order that is cancelled gives back its stock, which the sale still needs.
      await goes({ ...order, fiscalItems: order.fiscalItems.map(({ inventory, ...line }) => line) });
      logService.info(`Pedido com link de Pagamento de número "${order.orderNumber}" foi Cancelado.`);
    } catch (failure) {
      logService.error("Não foi possível reverter ou cancelar o pedido.", failure);
    }
  }

  /** Nobody has told its number. */
  private async find(): Promise<Order | undefined> {
    const { configService, orderService, platform } = this.app;
    const { storeNumber, terminalNumber: own } = configService.config;
    const orderDate = platform.clock.now();
    const { orders } = await orderService.list({ storeNumber, status: "PAYMENT", orderDate });
    const isOfSale = ({ nsu, terminalNumber }: Order) =>
      Number(nsu) === this.nsu && Number(terminalNumber) === Number(own);
    return orders?.find(isOfSale);
  }

  /** What the sale knows better than the order. */
  private changed(before: Order, sale: Order): Order {
    return {
      ...cloneObject(before),
      orderDate: before.orderDate || localTime(this.app.platform.clock.now()),
      fiscalCustomer: sale.fiscalCustomer,
      nsu: sale.nsu,
      orderPayments: sale.orderPayments,
      fiscalItems: sale.fiscalItems,
      nonFiscalItems: sale.nonFiscalItems,
      totalValue: sale.totalValue,
      status: sale.status,
      terminalNumber: sale.terminalNumber,
      storeNumber: sale.storeNumber,
      companyNumber: sale.companyNumber,
      operatorCode: sale.operatorCode,
    };
  }
}
