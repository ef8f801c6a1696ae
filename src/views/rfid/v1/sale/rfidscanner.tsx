import type { RFIDScannerCtrl } from "../../../../capture/RFIDScannerCtrl";
import { APP_NAME_DESC } from "../../../../foundation/AppFields";
import { TagAim } from "../../../../widgets/capture/TagAim";
import { Screen } from "../../../../widgets/Screen";

export default function RFIDScanner({ ctrl }: { ctrl: RFIDScannerCtrl }) {
  const footer = (
    <div class="bar">
      <button type="button" onClick={() => ctrl.readOrType()}>
        Bipar/Digitar Itens
      </button>
    </div>
  );
  return (
    <Screen title={APP_NAME_DESC} footer={footer}>
      <TagAim ctrl={ctrl} />
    </Screen>
  );
}
