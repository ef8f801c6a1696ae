import type { FaceBiometricsModal } from "../customer/FaceBiometricsModal";
import { FACE_PLACE } from "../customer/FaceCapture";
import { Screen } from "../widgets/Screen";
import "../themes/customer.css";

export default function FaceBiometrics({ ctrl }: { ctrl: FaceBiometricsModal }) {
  return (
    <Screen
      title="Biometria Facial"
      before={
        <button type="button" onClick={() => ctrl.cancel()}>
          Cancelar
        </button>
      }
    >
      {ctrl.isBlind ? <p>A câmera não está disponível.</p> : <div id={FACE_PLACE} />}
    </Screen>
  );
}
