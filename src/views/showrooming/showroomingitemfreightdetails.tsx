import { ShoppingCart } from "lucide-preact";
import type { ShowroomingItemFreightCtrl } from "../../order/showrooming/ShowroomingItemFreightCtrl";
import "../../themes/products.css";
import { formatMoney } from "../../foundation/money";
import { LazyPicture } from "../../widgets/LazyPicture";
import { Pickups, Shipments } from "../../widgets/order/FreightOffers";
import { Screen } from "../../widgets/Screen";

export default function ShowroomingItemFreight({ ctrl }: { ctrl: ShowroomingItemFreightCtrl }) {
  const { app, pickups, product, shipments } = ctrl;
  const { configService, fields, productService } = app;
  return (
    <Screen
      title={configService.config.business.showrooming_label}
      footer={
        <button type="submit" onClick={() => ctrl.addToCart(product)}>
          <ShoppingCart /> Adicionar ao carrinho
        </button>
      }
    >
      {fields.productImageEnabled && <LazyPicture src={productService.getProductImageUrl(product)} />}
      <h2>{product.productDescription}</h2>
      <p>Código: {fields.getItemDisplayCode(product)}</p>
      <p>
        Preço: <b>{formatMoney(product.unitValue ?? 0)}</b>
      </p>
      {shipments.length > 0 && <Shipments app={app} offers={shipments} />}
      {pickups.length > 0 && <Pickups app={app} offers={pickups} />}
    </Screen>
  );
}
