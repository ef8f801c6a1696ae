import { Barcode } from "lucide-preact";
import type { VoucherBarcodePaymentCtrl } from "../tender/voucher/VoucherBarcodePaymentCtrl";
import { BackButton } from "../widgets/BackButton";
import { Loading } from "../widgets/Loading";
import { Screen } from "../widgets/Screen";

export default function VoucherBarcodePayment({ ctrl }: { ctrl: VoucherBarcodePaymentCtrl }) {
  const back = <BackButton onClick={() => ctrl.goBack()} />;
  return (
    <Screen title={ctrl.isOmni ? "Vale OMNI" : "Vale Troca"} before={back}>
      <div class="captioned">
        <p>Aponte para o código de barras.</p>
        <div class="aim">
          <Barcode aria-hidden />
        </div>
      </div>
      {ctrl.reader.asking && <Loading />}
    </Screen>
  );
}
