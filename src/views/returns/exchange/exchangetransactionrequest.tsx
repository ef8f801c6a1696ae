import { ArrowLeftRight } from "lucide-preact";
import type { ExchangeTransactionRequestCtrl } from "../../../postsale/exchange/ExchangeTransactionRequestCtrl";
import { Screen } from "../../../widgets/Screen";
import "../../../themes/postsale.css";

export default function ExchangeTransactionRequest({ ctrl }: { ctrl: ExchangeTransactionRequestCtrl }) {
  const footer = ctrl.message && (
    <>
      <p role="status">{ctrl.message}</p>
      {ctrl.isHidden && (
        <button type="submit" onClick={() => ctrl.showVoucher()}>
          Ver vale troca
        </button>
      )}
    </>
  );
  return (
    <Screen title="Troca" footer={footer}>
      <div class="question">
        <div>
          <ArrowLeftRight size={96} aria-hidden />
          <h2>{ctrl.isHidden ? "Vale troca gerado" : "Processando geração de vale troca"}</h2>
        </div>
      </div>
    </Screen>
  );
}
