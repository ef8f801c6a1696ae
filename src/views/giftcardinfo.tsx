import { formatMoney } from "../foundation/money";
import type { GiftCardInfoCtrl } from "../tender/giftcard/GiftCardInfoCtrl";
import { bindNumber, focusFirst } from "../widgets/bind";
import { Facts } from "../widgets/Facts";
import { QoCampoMoeda } from "../widgets/fields/QoCampoMoeda";
import { Screen } from "../widgets/Screen";

export default function GiftCardInfo({ ctrl }: { ctrl: GiftCardInfoCtrl }) {
  const { activated, balanceAvailable, cardNumber, expirationDate, maxReloadValue, minReloadValue } =
    ctrl.giftCard;
  const facts = {
    "Cartão:": cardNumber,
    "Saldo Disponível:": formatMoney(balanceAvailable),
    "Valor mínimo recarga:": formatMoney(minReloadValue ?? 0),
    "Valor máximo recarga:": formatMoney(maxReloadValue ?? 0),
    "Validade:": expirationDate || "Indisponível",
    "Status:": activated === undefined ? "" : activated ? "ATIVADO" : "INATIVO",
  };
  return (
    <Screen
      title="Cartão Presente"
      onSubmit={() => ctrl.reload()}
      action="Realizar Recarga"
      disabled={!ctrl.canReload}
    >
      <div ref={focusFirst}>
        <QoCampoMoeda label="Valor Recarga" {...bindNumber(ctrl, "value")} valormax={maxReloadValue ?? 0} />
      </div>
      <Facts facts={facts} />
    </Screen>
  );
}
