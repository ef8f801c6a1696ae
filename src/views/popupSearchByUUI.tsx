import { Camera } from "lucide-preact";
import type { UuidPopup } from "../catalog/UuidPopup";
import { bind, focus } from "../widgets/bind";

export default function PopupSearchByUUI({ ctrl }: { ctrl: UuidPopup }) {
  return (
    <>
      {/* Room for the camera's preview, which has fixed margins. */}
      {ctrl.cameraOpen && <div style={{ height: "calc(100vh - 25rem)" }} />}
      <div class="bar">
        <input
          {...bind(ctrl, "value")}
          ref={focus}
          aria-label="Identificador único"
          placeholder={ctrl.type}
          autoComplete="off"
        />
        {ctrl.hasCamera && !ctrl.cameraOpen && (
          <button type="button" aria-label="Ler com a câmera" onClick={() => ctrl.showBarcodeScanner()}>
            <Camera />
          </button>
        )}
      </div>
    </>
  );
}
