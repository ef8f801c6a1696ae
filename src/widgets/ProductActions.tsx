import type { ComponentChildren } from "preact";
import type { App } from "../app";
import type { SaleInfo } from "../catalog/SaleInfo";
import { SwipeRow } from "./SwipeRow";

interface Props {
  ctrl: { app: App; lookupInventory(product: SaleInfo): unknown; showrooming(product: SaleInfo): unknown };
  product: SaleInfo;
  children: ComponentChildren;
}

/** A product with other ways to sell it. A swipe to the left shows them, where the store has any. */
export function ProductActions({ ctrl, product, children }: Props) {
  const { configService, fields } = ctrl.app;
  const { productInventoryEnabled, showroomingEnabled } = fields;
  if (!productInventoryEnabled && !showroomingEnabled) return <>{children}</>;
  const actions = (
    <>
      {showroomingEnabled && (
        <button type="button" onClick={() => ctrl.showrooming(product)}>
          {configService.config.business.showrooming_label}
        </button>
      )}
      {productInventoryEnabled && (
        <button type="button" onClick={() => ctrl.lookupInventory(product)}>
          Estoque
        </button>
      )}
    </>
  );
  return <SwipeRow actions={actions}>{children}</SwipeRow>;
}
