import { Nfc } from "lucide-preact";
import type { RFIDScannerCtrl } from "../../../../capture/RFIDScannerCtrl";
import { APP_NAME_DESC } from "../../../../foundation/AppFields";
import { PowerSlider } from "../../../../widgets/PowerSlider";
import { Screen } from "../../../../widgets/Screen";
import "../../../../themes/reading.css";

export default function RFIDScanner({ ctrl }: { ctrl: RFIDScannerCtrl }) {
  const { isConnecting, power, session } = ctrl;
  const isCutOff = !isConnecting && !session.reading;
  const footer = (
    <div class="bar">
      <button type="button" onClick={() => ctrl.readOrType()}>
        Bipar/Digitar Itens
      </button>
    </div>
  );
  return (
    <Screen title={APP_NAME_DESC} footer={footer}>
      <PowerSlider power={power} disabled={isCutOff || session.triggerPressed} />
      <div class="aim">
        <Nfc aria-hidden />
        <p>{isCutOff ? "Leitor RFID não conectado." : "Pressione o gatilho para ler os produtos."}</p>
        {isCutOff && (
          <button type="submit" onClick={() => ctrl.connect()}>
            Conectar
          </button>
        )}
      </div>
    </Screen>
  );
}
