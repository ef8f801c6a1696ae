import { Undo2 } from "lucide-preact";
import { APP_NAME_DESC } from "../foundation/AppFields";
import type { AnnulmentCtrl } from "../postsale/returns/AnnulmentCtrl";
import { Screen } from "../widgets/Screen";
import "../themes/postsale.css";

/** Only the background of an annulment: all questions and messages open above it. */
export default function Annulment({ ctrl }: { ctrl: AnnulmentCtrl }) {
  const footer = ctrl.isHidden && (
    <button type="submit" onClick={() => ctrl.showResult()}>
      Ver documento
    </button>
  );
  return (
    <Screen title={APP_NAME_DESC} footer={footer}>
      <div class="question">
        <div>
          <Undo2 size={96} aria-hidden />
          <h2>Anulação da venda</h2>
        </div>
      </div>
    </Screen>
  );
}
