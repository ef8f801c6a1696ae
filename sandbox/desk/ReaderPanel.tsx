import { CreditCard } from "lucide-preact";
import { cards } from "../devices/cards";
import type { Devices } from "../devices/simulatedDevices";
import { Panel } from "./Panel";

export function ReaderPanel({ tef }: Devices) {
  const { byHand, display, wantsCard } = tef;
  const offer = (offered: typeof tef.offered) => () => {
    tef.offered = offered;
  };
  return (
    <Panel title="Pinpad" icon={CreditCard}>
      <output class="display">{display || "HALVIX"}</output>
      <label>
        <input
          type="checkbox"
          role="switch"
          aria-checked={byHand}
          checked={byHand}
          onChange={({ currentTarget }) => {
            tef.byHand = currentTarget.checked;
          }}
        />
        Eu passo o cartão
      </label>
      {byHand && wantsCard && (
        <div class="codes">
          {cards.map((card) => (
            <button type="button" key={card} onClick={offer(card)}>
              {card.name}
            </button>
          ))}
          <button type="button" onClick={offer("CARTAO RECUSADO")}>
            Recusar
          </button>
          <button type="button" onClick={offer("OPERACAO CANCELADA")}>
            Cancelar
          </button>
        </div>
      )}
    </Panel>
  );
}
