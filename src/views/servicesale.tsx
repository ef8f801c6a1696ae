import { APP_NAME_DESC } from "../foundation/AppFields";
import { formatMoney } from "../foundation/money";
import { additionalServices } from "../servicesale/additionalServices";
import type { AdditionalServicePlan } from "../servicesale/ServiceSaleService";
import type { servicesaleCtrl } from "../servicesale/servicesaleCtrl";
import { Screen } from "../widgets/Screen";

interface Props {
  ctrl: servicesaleCtrl;
}

export default function ServiceSale({ ctrl }: Props) {
  const { params, selection, totalValue } = ctrl;
  const { productDescription, unitValue = 0 } = params.item;
  const footer = (
    <>
      <p>
        Total Item + Serviços: <b>{formatMoney(totalValue)}</b>
        <br />
        {selection.length} selecionados
      </p>
      <button type="submit">Confirmar</button>
    </>
  );
  return (
    <Screen title={APP_NAME_DESC} onSubmit={() => ctrl.confirm()} footer={footer}>
      <h2>Serviços Adicionais</h2>
      <p>
        {productDescription} <b>{formatMoney(unitValue)}</b>
      </p>
      <ul class="strip service-plans">
        {params.services.map((plan) => (
          <li key={plan}>
            <Plan ctrl={ctrl} plan={plan} />
          </li>
        ))}
      </ul>
    </Screen>
  );
}

function Plan({ ctrl, plan }: Props & { plan: AdditionalServicePlan }) {
  const { description, type, value, warrantyPeriod } = plan;
  const isChosen = ctrl.selection.includes(plan);
  return (
    <article>
      <h3>
        {warrantyPeriod ? `+${warrantyPeriod} Meses | ` : ""}
        {additionalServices(type)}
      </h3>
      <p>{description}</p>
      <b>{formatMoney(value)}</b>
      {ctrl.canChoose(plan) && (
        <button type="button" aria-pressed={isChosen} onClick={() => ctrl.choose(plan)}>
          {isChosen ? "Selecionado" : "Selecione"}
        </button>
      )}
    </article>
  );
}
