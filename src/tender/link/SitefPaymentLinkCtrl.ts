import type { App } from "../../app";
import { linkPayment } from "../../order/linkRules";
import type { Visit } from "../../shell/Visit";
import { copyLink } from "./copyLink";
import { LinkOrder } from "./LinkOrder";
import type { PaymentLinkCheckoutResult } from "./PaymentLink";
import { WayOut } from "./WayOut";

/** Puts the rest of the sale into an order, whose customer gets a link to pay it. Nobody waits for the payment. */
export class SitefPaymentLinkCtrl {
  loadingMessage = "Gerando o Link de Pagamento...";
  link: PaymentLinkCheckoutResult | undefined;
  /** The order is made, and can be paid. */
  completed = false;
  isCopied = false;
  /** Seconds until the next sale begins by itself. */
  countDown = 0;

  private readonly order: LinkOrder;
  private readonly wayOut: WayOut;
  /** The order is being closed: this can't be stopped any more. */
  private isClosing = false;
  private takenBack: Promise<unknown> | undefined;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    this.order = new LinkOrder(app);
    const question = "O link de pagamento será cancelado e os pagamentos desfeitos. Deseja continuar?";
    this.wayOut = new WayOut(app, visit, question);
    visit.onEnd(() => void this.takeBack());
    void this.run();
  }

  async copyToClipboard(): Promise<void> {
    if (this.link) this.isCopied = await copyLink(this.app, this.link.accessUrl);
  }

  back(): void {
    if (this.completed) this.app.alertService.info("A operação já foi finalizada.");
    else if (!this.isClosing) void this.wayOut.ask();
  }

  async startNewSale(): Promise<void> {
    const { cartService, utilService } = this.app;
    cartService.initCart();
    await utilService.navigateToMainScreen();
  }

  private async run(): Promise<void> {
    const { paymentService, utilService } = this.app;
    const value = paymentService.currentPayment?.paymentValue;
    if (!value) return utilService.navigateWithoutHistory("calderine.paymentmethods");
    try {
      await this.createOrder(value);
      await this.checkout(value);
      if (!(await this.close())) return await this.goBack();
    } catch (failure) {
      return this.goBack(failure);
    }
    this.completed = true;
    await this.sendMessageToClient();
    this.processDone();
  }

  private async createOrder(paymentValue: number): Promise<void> {
    this.loadingMessage = "Criando Pedido para pagamento com Link...";
    const { orderNumber } = await this.visit.here(this.order.save({ paymentValue }));
    this.loadingMessage = `Pedido '${orderNumber}' ${this.order.before ? "atualizado" : "criado"}! Aguarde...`;
    await this.wayOut.check();
  }

  /** Makes the link, and writes its number into the order. */
  private async checkout(value: number): Promise<void> {
    const { logService, paymentLinkService } = this.app;
    const { order } = this.order;
    const payment = order && linkPayment(order);
    if (!order || !payment) throw new Error("O pedido criado não possui pagamento por link.");
    const request = paymentLinkService.linkRequest(value, { orderServerOrderNumber: order.orderNumber });
    this.link = await this.visit.here(paymentLinkService.checkout(request));
    await this.wayOut.check();
    const { orderNumber: nit } = this.link;
    payment.paymentAuthorizationNSU = nit;
    logService.info(`Atualizando pagamento de pedido com NIT do link criado: ${nit}`);
  }

  /** Closes the order. False when it was given up. */
  private async close(): Promise<boolean> {
    const { order } = this.order;
    const data = { orderNumber: order?.orderNumber, order };
    this.isClosing = true;
    const end = await this.visit.here(this.app.closingService.close("order", data));
    this.isClosing = false;
    if (end === "done")
      this.app.logService.info(
        `Pedido "${order?.orderNumber}" atualizado com NIT: ${this.link?.orderNumber}.`,
      );
    return end === "done";
  }

  private async sendMessageToClient(): Promise<void> {
    const { alertService, messagingService, paymentLinkService } = this.app;
    const { message = "", messageContentParameters, messageContentType } = this.link ?? {};
    const content = [message, "Link de Pagamento", messageContentType, messageContentParameters] as const;
    this.loadingMessage = "Enviando link de pagamento para o cliente, aguarde...";
    const sent = messagingService.sendMessageToClient(paymentLinkService.getCustomer(), ...content);
    try {
      await this.visit.here(sent);
    } catch {
      const advice = "Você ainda pode copiá-lo manualmente ao clicar no botão.";
      await this.visit.here(alertService.warn(`Não foi possível enviar dados para o cliente. ${advice}`));
    }
  }

  private processDone(): void {
    const { configService, logService } = this.app;
    const { orderNumber } = this.order.order ?? {};
    logService.info(`Pedido ${orderNumber} criado com link: ${this.link?.accessUrl}`);
    this.loadingMessage = `Tudo pronto! Pedido n° ${orderNumber}.`;
    this.countDown = configService.config.business.gui_button_choice_timeout ?? 0;
    // Without a countdown the operator begins the next sale himself.
    if (!(this.countDown > 0)) return;
    const stop = this.visit.every(1000, () => {
      if (--this.countDown > 0) return;
      stop();
      void this.startNewSale();
    });
  }

  private async goBack(failure?: unknown): Promise<void> {
    this.app.logService.info("Voltando da criação de Link...");
    const takenBack = this.takeBack();
    await this.wayOut.close();
    const isWished = failure === undefined || this.wayOut.isOpen;
    if (!isWished)
      await this.visit.here(
        this.app.alertService.restError(failure, "O pagamento por link não foi concluído."),
      );
    await this.wayOut.leave(takenBack);
  }

  /** Takes the link and its order back, however the operator has left the screen. Never fails. */
  private takeBack(): Promise<unknown> {
    const { orderService, paymentLinkService } = this.app;
    if (this.completed || this.isClosing) return Promise.resolve();
    this.takenBack ??= Promise.all([
      // The operator may have copied the link already.
      this.link && paymentLinkService.giveUpLink(this.link.orderNumber),
      this.order.giveUp((order) => orderService.updateAsync({ ...order, status: "CANCEL_REQUESTED" })),
    ]);
    return this.takenBack;
  }
}
