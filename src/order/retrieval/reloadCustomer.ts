import type { App } from "../../app";
import type { CartCustomer } from "../../customer/CartCustomer";
import type { SearchType } from "../../customer/CustomerService";
import { messageOf } from "../../foundation/failures";
import type { Visit } from "../../shell/Visit";
import type { Order } from "../Order";

/** Returns the order's customer, with his current data if the store wants this. With "V1" his store card can then pay. */
export async function reloadCustomer(
  app: App,
  visit: Visit,
  { customer, status }: Order,
): Promise<CartCustomer | undefined> {
  const { must_reload_customer, order_search_reload_customer_behavior: behavior } =
    app.configService.config.business;
  if (!customer?.document || must_reload_customer !== true) return customer;
  if (behavior !== "V1" && behavior !== "V2")
    throw new Error(
      `Comportamento de Reload de Cliente não suportado '${behavior}', Por favor contate o suporte`,
    );
  if (behavior === "V1" && status === "ON_HOLD") return customer;
  const found = await visit.here(find(app, customer).catch((failure: unknown) => ({ failure })));
  if ("failure" in found) {
    await tell(app, visit, behavior, found.failure);
    return customer;
  }
  const { logService } = app;
  if (behavior === "V1") {
    logService.info("Substituindo dados do cliente pelo conteúdo retornado da nova consulta");
    return knownNow(found, customer);
  }
  logService.info("Atualizando os dados do cliente pelo conteúdo retornado da nova consulta");
  return { ...found, ...customer };
}

/** Returns this record of a customer with what only his order has: his e-mail, the address of the delivery, his coupon. */
export function knownNow(person: CartCustomer, { address, coupon, email }: CartCustomer): CartCustomer {
  return {
    ...person,
    ...(email && { email }),
    ...(address?.addressName && { address }),
    ...(coupon && { coupon }),
  };
}

async function find(app: App, { document = "", documentType }: CartCustomer): Promise<CartCustomer> {
  const searchType = (documentType || "CPF") as SearchType;
  const search = app.customerService.search({ searchType, searchValue: document });
  const answer = await app.busy.during("Consultando Cliente do Pedido...", search);
  const [found] = answer?.items ?? [];
  if (!found) throw new Error("Nenhum cliente foi encontrado com o documento informado");
  return found;
}

async function tell({ alertService, logService }: App, visit: Visit, behavior: string, failure: unknown) {
  if (behavior === "V2") return logService.error("Cliente do pedido não atualizado.", failure);
  const message = messageOf(failure, "");
  const cause = message ? `${message}.` : "Erro consultando cliente!";
  await visit.here(alertService.error(`${cause} Recebimento por cartão próprio não poderá ser efetuado.`));
}
