import type { balanceCtrl } from "../cash/balanceCtrl";
import { formatMoney } from "../foundation/money";
import { Screen } from "../widgets/Screen";

export default function Balance({ ctrl }: { ctrl: balanceCtrl }) {
  return (
    <Screen title="Saldo em dinheiro">
      <ul class="rows balances">
        {ctrl.balances.map(({ balance, lastUpdate, operatorCode, operatorName }) => (
          <li key={operatorCode}>
            <div>
              <b>{operatorName}</b>
              <br />
              Código: {operatorCode}
              <br />
              Atualizado em: {lastUpdate}
            </div>
            <output>{formatMoney(balance)}</output>
          </li>
        ))}
      </ul>
    </Screen>
  );
}
