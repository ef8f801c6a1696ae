import type { IncludeDiscountsCtrl } from "../discount/IncludeDiscountsCtrl";
import { formatMoney } from "../foundation/money";
import { bindNumber, focusFirst } from "../widgets/bind";
import { QoCampoMoeda } from "../widgets/fields/QoCampoMoeda";
import { QoCampoPorcentagem } from "../widgets/fields/QoCampoPorcentagem";
import { Screen } from "../widgets/Screen";
import { Tabs } from "../widgets/Tabs";

const tabs = { VALUE: "Valor", PERCENT: "Percentual" } as const;

export default function IncludeDiscounts({ ctrl }: { ctrl: IncludeDiscountsCtrl }) {
  const { data } = ctrl;
  const { rule, type, item } = ctrl.discountData;
  return (
    <Screen title="Descontos" onSubmit={() => ctrl.include()} action="Incluir Descontos">
      <h2>{type.description}</h2>
      <p>{rule.description}</p>
      {item && (
        <p>
          {item.productDescription}: <b>{formatMoney(item.totalExhib)}</b>
        </p>
      )}
      <Tabs tabs={tabs} chosen={data.valueType} choose={(valueType) => ctrl.selectType(valueType)} />
      <div key={data.valueType} ref={focusFirst}>
        {data.valueType === "VALUE" ? (
          <QoCampoMoeda label="Informe o valor do desconto:" {...bindNumber(data, "dataValue")} />
        ) : (
          <QoCampoPorcentagem
            label="Informe o percentual do desconto:"
            {...bindNumber(data, "dataPercent")}
          />
        )}
      </div>
    </Screen>
  );
}
