import { UserRound } from "lucide-preact";
import type { CartCtrl } from "../../cart/CartCtrl";
import { Facts } from "../Facts";

interface Props {
  ctrl: CartCtrl;
  /** What the way to identify a customer says. */
  unknown: string;
}

/** Who buys, or the way to say who it is. */
export function CartCustomer({ ctrl, unknown }: Props) {
  const { customer } = ctrl.cart;
  return (
    <>
      {ctrl.isIdentified && (
        <div class="cart-customer">
          <details>
            <summary>Cliente: {customer?.name}</summary>
            <Facts
              facts={{
                [`Documento (${customer?.documentType})`]: ctrl.documentoFormatado,
                "E-mail": customer?.email,
                Código: customer?.custumerCode,
                Cupom: ctrl.coupon,
              }}
            />
          </details>
          {ctrl.couponEnabled && !ctrl.coupon && (
            <button type="button" onClick={() => ctrl.insertCoupon()}>
              Adicionar Cupom
            </button>
          )}
        </div>
      )}
      {!customer?.document && ctrl.canIdentifyCustomer && (
        <button type="button" onClick={() => ctrl.identifyCustomer()}>
          <UserRound /> {unknown}
        </button>
      )}
    </>
  );
}
