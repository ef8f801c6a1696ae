import type { HomeCtrl } from "../HomeCtrl";
import type { ScreenName } from "../states";

export const NEW_ORDER = "Nova Venda";

interface MenuEntry {
  label: string;
  open(): unknown;
}

/** The entries of the side menu that this terminal offers, in their order. */
export function menuEntries(home: HomeCtrl): MenuEntry[] {
  const { configService, covenantService, customerService, fields, platform } = home.app;
  const { business } = configService.config;

  const entries: MenuEntry[] = [];
  const add = (label: string, isOffered: unknown, opens: ScreenName | (() => unknown)) => {
    const open = typeof opens === "string" ? () => home.openFromMenu(opens) : opens;
    if (isOffered) entries.push({ label, open });
  };
  add(NEW_ORDER, true, () => home.newOrder());
  add("Recarga Digital", fields.mobileRechargeEnabled, "calderine.mobilerechargeoptions");
  add("Consultar Pedidos", business.pos_can_retrieve_order === true, () => home.chooseOrderSearchRoute());
  add("Identificar Cliente", true, () => customerService.checkAvoidCustomerMenu());
  add("Leitura de Produtos", platform.device.onDevice, () => home.searchMethod());
  add("Consultar Produtos", true, "calderine.productsearch");
  add("Cartão de Presente", fields.gifcardRechargeEnabled, "calderine.giftcardmenu");
  add("Carrinho", true, "calderine.cart");
  add("Convênio", fields.covenantEnable, () => covenantService.checkAvoidCovenantMenu());
  add("Receitas", fields.prescriptionEnable, "calderine.prescriptions");
  add("Operações", fields.operations, "calderine.operations");
  add("Relatórios", fields.reports, "calderine.reports");
  add("Financeiro", true, "calderine.financial");
  add("Sair", true, () => home.logout());
  return entries;
}
