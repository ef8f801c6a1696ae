import { QrCode } from "lucide-preact";
import type { EWalletSpecificPaymentCtrl } from "../eft/EWalletSpecificPaymentCtrl";
import { BackButton } from "../widgets/BackButton";
import { Loading } from "../widgets/Loading";
import { Screen } from "../widgets/Screen";
import "../themes/payment.css";

export default function EWalletSpecificPayment({ ctrl }: { ctrl: EWalletSpecificPaymentCtrl }) {
  const back = <BackButton onClick={() => ctrl.goBack()} />;
  return (
    <Screen title="Pagamento" before={back}>
      <h2>Selecione Evento de Pagamento</h2>
      <ul class="methods">
        {ctrl.wallets?.map((wallet) => (
          <li key={wallet.walletId}>
            <button type="button" onClick={() => ctrl.selectWallet(wallet)}>
              <QrCode aria-hidden /> {wallet.name}
            </button>
          </li>
        ))}
      </ul>
      {!ctrl.wallets && <Loading text="Consultando..." />}
    </Screen>
  );
}
