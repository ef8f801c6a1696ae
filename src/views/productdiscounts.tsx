import { Lock, LockOpen } from "lucide-preact";
import type { DiscountRule } from "../discount/DiscountService";
import type { ProductDiscountsCtrl } from "../discount/ProductDiscountsCtrl";
import { formatMoney } from "../foundation/money";
import { NoDiscount } from "../widgets/NoDiscount";
import { Screen } from "../widgets/Screen";

interface Props {
  ctrl: ProductDiscountsCtrl;
}

export default function ProductDiscounts({ ctrl }: Props) {
  const { discounts, discountsHidden, discountType, enableHiddenDiscounts, isAutomatic } = ctrl;
  return (
    <Screen title="Descontos" footer={<NoDiscount onClick={() => ctrl.goOn()} />}>
      <h2>{isAutomatic ? "Selecione um desconto" : discountType?.description}</h2>
      <Rules ctrl={ctrl} rules={discounts} action="incluir" withPrice={isAutomatic} />
      {discountsHidden.length > 0 ? (
        <button type="button" onClick={() => ctrl.toggleHiddenDiscounts()}>
          {enableHiddenDiscounts ? <LockOpen aria-hidden /> : <Lock aria-hidden />}
          {enableHiddenDiscounts ? "fechar" : "ver mais"}
        </button>
      ) : (
        <p>Descontos extras indisponíveis ou autorização expirada.</p>
      )}
      {enableHiddenDiscounts && (
        <Rules ctrl={ctrl} rules={discountsHidden} action="Aplicar desconto" withPrice />
      )}
    </Screen>
  );
}

interface RulesProps extends Props {
  rules: DiscountRule[];
  action: string;
  withPrice: boolean;
}

function Rules({ ctrl, rules, action, withPrice }: RulesProps) {
  return (
    <ul class="rows offers">
      {rules.map((rule, place) => (
        <li key={place}>
          <div>
            {rule.code} - {rule.description}
            {withPrice && (
              <p>
                <s>{formatMoney(ctrl.price)}</s> <b>{formatMoney(ctrl.priceAfter(rule))}</b>
              </p>
            )}
          </div>
          <button type="button" onClick={() => ctrl.select(rule)}>
            {action}
          </button>
        </li>
      ))}
    </ul>
  );
}
