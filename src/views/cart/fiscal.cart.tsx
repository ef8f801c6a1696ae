import { ShoppingCart } from "lucide-preact";
import type { CartCtrl } from "../../cart/CartCtrl";
import { APP_NAME_DESC } from "../../foundation/AppFields";
import { BackButton } from "../../widgets/BackButton";
import { CartCustomer } from "../../widgets/cart/CartCustomer";
import { CartFooter } from "../../widgets/cart/CartFooter";
import { CartLine } from "../../widgets/cart/CartLine";
import { LongList } from "../../widgets/LongList";
import { Screen } from "../../widgets/Screen";

interface Props {
  ctrl: CartCtrl;
}

/** The cart for products. */
export default function FiscalCart({ ctrl }: Props) {
  const { app, items } = ctrl;
  const back = ctrl.takesProducts && !app.screens.canGoBack && (
    <BackButton label="Voltar aos produtos" onClick={() => ctrl.searchProduct()} />
  );
  return (
    <Screen title={APP_NAME_DESC} label="Carrinho" before={back} footer={<CartFooter ctrl={ctrl} />}>
      <CartCustomer ctrl={ctrl} unknown="Identificar cliente" />
      {items.length ? (
        <LongList items={items} row={(line) => <CartLine ctrl={ctrl} line={line} />} />
      ) : (
        <EmptyCart ctrl={ctrl} />
      )}
    </Screen>
  );
}

function EmptyCart({ ctrl }: Props) {
  return (
    <div class="empty-cart">
      <ShoppingCart size={64} aria-hidden />
      <p>O carrinho está vazio!</p>
      <button type="submit" onClick={() => ctrl.searchProduct()}>
        Adicionar produtos
      </button>
    </div>
  );
}
