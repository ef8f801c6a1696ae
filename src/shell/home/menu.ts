import type { HomeCtrl } from "../HomeCtrl";
import type { ScreenName } from "../states";

export const NEW_ORDER = "Nova Venda";

export interface MenuEntry {
  label: string;
  open(): unknown;
}

/** The entries of the side menu that this terminal offers, in their order. */
export function menuEntries(home: HomeCtrl): MenuEntry[] {
  const { configService, covenantService, customerService, fields, platform, screens } = home.app;
  const { business } = configService.config;

  const entries: MenuEntry[] = [];
  /** The screen is where the entry leads, and opens when there is no more to it. */
  const add = (
    label: string,
    isOffered: unknown,
    screen: ScreenName,
    open: () => unknown = () => home.openFromMenu(screen),
  ) => {
    if (isOffered && screens.isBuilt(screen)) entries.push({ label, open });
  };
  add(NEW_ORDER, true, home.readingScreen, () => home.newOrder());
  add("Recarga Digital", fields.mobileRechargeEnabled, "calderine.mobilerechargeoptions");
  add("Consultar Pedidos", business.pos_can_retrieve_order === true, home.orderSearchScreen, () =>
    home.chooseOrderSearchRoute(),
  );
  add("Identificar Cliente", true, customerService.homeScreen, () =>
    customerService.checkAvoidCustomerMenu(),
  );
  add("Leitura de Produtos", platform.device.onDevice, home.readingScreen, () => home.searchMethod());
  add("Consultar Produtos", true, "calderine.productsearch");
  add("Cartão de Presente", fields.gifcardRechargeEnabled, "calderine.giftcardmenu");
  add("Carrinho", true, "calderine.cart");
  add("Convênio", fields.covenantEnable, "calderine.covenant", () =>
    covenantService.checkAvoidCovenantMenu(),
  );
  add("Receitas", fields.prescriptionEnable, "calderine.prescriptions");
  add("Operações", fields.operations, "calderine.operations");
  add("Relatórios", fields.reports, "calderine.reports");
  add("Financeiro", true, "calderine.financial");
  add("Sair", true, "login", () => home.logout());
  return entries;
}
