import { UserRound } from "lucide-preact";
import type { CartCtrl } from "../../cart/CartCtrl";
import { formatMoney } from "../../foundation/money";
import { Facts } from "../Facts";
import { LoyaltyCategory } from "../LoyaltyCategory";

interface Props {
  ctrl: CartCtrl;
  /** The text of the button that identifies a customer. */
  unknown: string;
}

/** The sale's customer, or the button that identifies one. */
export function CartCustomer({ ctrl, unknown }: Props) {
  const { customer } = ctrl.cart;
  const { giftcard_service_provider, promo_voucher_balance_enabled, promo_voucher_label } = ctrl.business;
  const [loyalty] = customer?.loyaltyPrograms ?? [];
  const voucher = giftcard_service_provider === "PROMO" ? promo_voucher_label[0] : "Voucher";
  const { currentCovenant: covenant } = ctrl.app.covenantService;
  const balance = promo_voucher_balance_enabled === true ? customer?.vouchersBalance : undefined;
  return (
    <>
      {ctrl.isIdentified && (
        <div class="cart-customer">
          <details>
            <summary>Cliente: {customer?.name}</summary>
            <Facts
              facts={{
                [`Documento (${ctrl.documentType})`]: ctrl.documentoFormatado,
                "Categoria Fidelidade": loyalty?.category && <LoyaltyCategory program={loyalty} />,
                Pontuação: loyalty?.points,
                "E-mail": customer?.email,
                Código: customer?.custumerCode,
                [`Saldo ${voucher}`]: typeof balance === "number" ? formatMoney(balance) : undefined,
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
      {covenant && (
        <div class="cart-customer">
          <details>
            <summary>Convênio: {covenant.description}</summary>
            <Facts
              facts={{
                Código: covenant.code,
                Conveniado: covenant.covenantAuth?.userName,
                Cartão: covenant.covenantAuth?.cardNumber,
              }}
            />
          </details>
        </div>
      )}
      {!customer?.document && (
        <button type="button" onClick={() => ctrl.identifyCustomer()}>
          <UserRound /> {unknown}
        </button>
      )}
    </>
  );
}
