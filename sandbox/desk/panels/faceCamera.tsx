import { ScanFace } from "lucide-preact";
import type { Devices } from "../../devices/simulatedDevices";
import { FaceChoice } from "../FaceChoice";
import { Panel } from "../Panel";

export default function FaceCameraPanel({ faceCamera }: Devices) {
  return (
    <Panel title="Reconhecimento facial" icon={ScanFace}>
      <FaceChoice faceCamera={faceCamera} />
    </Panel>
  );
}
