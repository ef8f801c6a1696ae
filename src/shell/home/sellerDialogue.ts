import type { HomeCtrl } from "../HomeCtrl";

const SELLER_UNKNOWN = "Não foi possível obter dados do vendedor.";

/** Shows the sale's seller, who may be removed, or looks one up by his login. */
export async function showSellerSearchDialog(this: HomeCtrl): Promise<void> {
  if (this.currentScreenName === "calderine.paymentresult") return;
  if (this.hasSaleSeller) await showSeller(this);
  else await findSeller(this);
}

async function showSeller(home: HomeCtrl): Promise<void> {
  const { cartService } = home.app;
  const buttons = [
    { text: "Fechar", cancel: true },
    { text: "Remover", main: true, answer: "remove" },
  ];
  const answer = await cartService.showSellerDialog(buttons, home);
  if (answer === "remove") cartService.registerSellerToSaleItems(undefined);
}

async function findSeller(home: HomeCtrl): Promise<void> {
  const { alertService, busy, cartService, userService } = home.app;
  const search = () => {
    const login = home.sellerDetails?.login;
    return login ? { answer: login } : undefined;
  };
  const buttons = [
    { text: "Cancelar", cancel: true },
    { text: "Pesquisar", main: true, onTap: search },
  ];
  const login = await cartService.showSellerDialog<string>(buttons, home);
  if (!login) return;
  try {
    const answer = busy.during("Por favor, aguarde...", userService.searchSeller({ login }));
    const [seller] = (await home.visit.here(answer)).sellers ?? [];
    if (!seller) return await alertService.error(SELLER_UNKNOWN);
    cartService.registerSellerToSaleItems(seller);
  } catch (failure) {
    return await alertService.restError(failure, SELLER_UNKNOWN);
  }
  await cartService.showSellerDialog(undefined, home);
}
