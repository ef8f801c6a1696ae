import type { CartCustomer } from "../../customer/CartCustomer";
import { MathUtils } from "../../foundation/MathUtils";
import { cloneDeep } from "../../foundation/values";
import { loadedOrders } from "../../order/loadedOrders";
import { text } from "../../shell/text";
import type { PaymentMethodsCtrl } from "../PaymentMethodsCtrl";
import { begin } from "./handlers";
import type { MethodHandler } from "./methods";

/** Opens the payment by a link, which pays the whole sale. The customer's contact data must be complete. */
export const paymentLink: MethodHandler = async (menu, { id, description }, value) => {
  const { app, business, customer, visit } = menu;
  const { alertService, cartService, utilService } = app;
  const { cart } = cartService;
  const obstacle = saleObstacle(menu, description) ?? customerObstacle(customer, description);
  if (obstacle) return void alertService.warn(obstacle);
  const settings = cart.paymentLinkSettings;
  if (!settings.messageReceiverCustomer?.phoneNumber) {
    const phoneNumber = customer?.address?.phone;
    settings.messageReceiverCustomer = { ...cloneDeep(customer), phoneNumber };
  }

  const question = "O Link de Pagamento utiliza o valor total da compra. Deseja continuar?";
  if (value < cart.totalValue && !(await visit.here(alertService.confirm(question)))) return;
  const isConfirmedFirst = business.paymentlink_contact_confirmation_enabled === true;
  await begin(menu, id, cart.totalValue, () =>
    utilService.navigate(
      isConfirmedFirst ? "calderine.paymentlinkRecipientCustomerConfirmation" : "calderine.paymentlink",
    ),
  );
};

/** Why this sale can't be paid by a link, whoever the customer is. */
export function saleObstacle({ app }: PaymentMethodsCtrl, label = ""): string | undefined {
  const { cartService, paymentService } = app;
  const { fiscalItems, mergedOrders } = cartService.cart;
  const withForm = `Não é possível pagamentos com a forma ${label}`;
  if (mergedOrders?.length) return severalOrders(label);
  if (cartService.hasServiceItems()) return `${withForm} com itens de serviços`;
  if (!fiscalItems.length) return `${withForm} sem itens fiscais`;
  if (paymentService.totalPayments > 0) return `Não é possível pagamentos parciais com a ${label}`;
}

function severalOrders(label: string): string {
  return `Não é possível pagamentos com a forma ${label} se múltiplos pedidos estiverem habilitados`;
}

function customerObstacle(customer: CartCustomer | undefined, label: string): string | undefined {
  if (!customer) return `Cliente deve ser identificado para pagamentos com a forma ${label}`;
  const { name, document, email, address } = customer;
  const needed: [value: unknown, name: string][] = [
    [name, "o Nome"],
    [document, "o Documento"],
    [email, "o Email"],
    [address, "o Endereço"],
    [address?.zipCode, "o CEP"],
    [address?.phone, "o Telefone"],
    [address?.addressName, "o Logradouro"],
    [address?.addressNumber, "o Número do Endereço"],
    [address?.neighborhood, "o Bairro"],
    [address?.city, "a Cidade"],
    [address?.state, "o Estado"],
  ];
  const missing = needed.find(([value]) => !value);
  return missing && `Atualizar ${missing[1]} do Cliente para pagamentos com a forma ${label}`;
}

/** Opens the payment of the rest by a link. Only gift cards and exchange vouchers may have paid before. */
export const sitefPaymentLink: MethodHandler = async (menu, { description }, value) => {
  const { alertService, cartService, utilService } = menu.app;
  const isOther = ({ paymentCodeMethod = "" }) => !["GIFT_CARD", "VOUCHER_GIVEX"].includes(paymentCodeMethod);
  if (MathUtils.round(value) !== menu.amountDue)
    alertService.warn(
      text`Selecione outra forma de pagamento.<br>Opção válida apenas p/ pagto total ou finalização da venda.`,
    );
  else if (cartService.cart.salePayments.some(isOther))
    alertService.warn(
      text`Selecione outra forma de pagamento.<br>Opção válida apenas p/ pagto total ou como última forma de pagto selecionada.`,
    );
  else if (!menu.customer) alertService.warn("Cliente deve ser identificado para esta forma de pagamento");
  // The link would pay only one of the orders, and the others could be paid again.
  else if (loadedOrders(cartService.cart).length > 1) alertService.warn(severalOrders(description));
  else await begin(menu, "PAYMENT_LINK", value, () => utilService.navigate("calderine.sitef-paymentlink"));
};
