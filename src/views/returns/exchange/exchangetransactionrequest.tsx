import { ArrowLeftRight } from "lucide-preact";
import { Screen } from "../../../widgets/Screen";
import "../../../themes/postsale.css";

/** How far it is, is told over it. */
export default function ExchangeTransactionRequest() {
  return (
    <Screen title="Troca">
      <div class="question">
        <div>
          <ArrowLeftRight size={96} aria-hidden />
          <h2>Processando geração de vale troca</h2>
        </div>
      </div>
    </Screen>
  );
}
