import { CircleAlert, CircleCheck, Trash2 } from "lucide-preact";
import type { prescriptionsCtrl } from "../cart/prescriptionsCtrl";
import type { Prescription } from "../cart/SaleCart";
import { bind } from "../widgets/bind";
import { TextField } from "../widgets/fields/TextField";
import { Screen } from "../widgets/Screen";

interface Props {
  ctrl: prescriptionsCtrl;
}

export default function Prescriptions({ ctrl }: Props) {
  return (
    <Screen title="Receitas Médicas" onSubmit={() => ctrl.searchPrescription()} action="Pesquisar">
      <TextField
        label="Informe"
        {...bind(ctrl, "code")}
        takesFocus
        inputMode="tel"
        placeholder="Código da Receita"
        enterKeyHint="search"
      />
      {ctrl.prescriptions.length > 0 && <h2>Receitas Adicionadas</h2>}
      {ctrl.prescriptions.map((prescription) => (
        <Card key={prescription} ctrl={ctrl} prescription={prescription} />
      ))}
    </Screen>
  );
}

function Card({ ctrl, prescription }: Props & { prescription: Prescription }) {
  const { code, isValid = false, items } = prescription;
  return (
    <article>
      <header class="bar">
        <span>
          <Mark isGood={isValid} /> Receita: <b>{code}</b>
          <br />
          Qtd Itens: {items.length}
        </span>
        <button
          type="button"
          aria-label={`Remover receita ${code}`}
          onClick={() => ctrl.removePrescription(prescription)}
        >
          <Trash2 />
        </button>
      </header>
      <ul class="rows">
        {items.map((item) => (
          <li key={item}>
            <span>
              Código: <b>{item.code}</b> Qtd: <b>{item.quantity}</b>
              <br />
              {item.productDescription}
            </span>
            <Mark isGood={(item.compareProduct ?? 0) >= 0} />
          </li>
        ))}
      </ul>
    </article>
  );
}

/** Shows whether the prescribed product is in the cart. */
function Mark({ isGood }: { isGood: boolean }) {
  return isGood ? (
    <CircleCheck class="good" aria-label="No carrinho" />
  ) : (
    <CircleAlert class="warning" aria-label="Falta no carrinho" />
  );
}
