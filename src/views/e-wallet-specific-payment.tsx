import { QrCode } from "lucide-preact";
import type { EWalletSpecificPaymentCtrl } from "../eft/EWalletSpecificPaymentCtrl";
import { BackButton } from "../widgets/BackButton";
import { EntryList } from "../widgets/EntryList";
import { Loading } from "../widgets/Loading";
import { Screen } from "../widgets/Screen";

export default function EWalletSpecificPayment({ ctrl }: { ctrl: EWalletSpecificPaymentCtrl }) {
  const back = <BackButton onClick={() => ctrl.goBack()} />;
  const entries = (ctrl.wallets ?? []).map((wallet) => ({
    label: wallet.name,
    icon: QrCode,
    onClick: () => ctrl.selectWallet(wallet),
  }));
  return (
    <Screen title="Pagamento" before={back}>
      <h2>Selecione Evento de Pagamento</h2>
      <EntryList entries={entries} />
      {!ctrl.wallets && <Loading text="Consultando..." />}
    </Screen>
  );
}
