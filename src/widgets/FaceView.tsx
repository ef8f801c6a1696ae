import { FACE_PLACE } from "../customer/FaceCapture";
import "../themes/customer.css";

/** Where the camera shows the face that it is to photograph. */
export function FaceView({ isBlind }: { isBlind: boolean }) {
  return isBlind ? (
    <p>A câmera não está disponível. Volte e escolha outra opção.</p>
  ) : (
    <div id={FACE_PLACE} />
  );
}
