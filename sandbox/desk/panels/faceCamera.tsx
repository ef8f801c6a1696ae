import { ScanFace } from "lucide-preact";
import type { Devices } from "../../devices/simulatedDevices";
import { Drawer } from "../Drawer";
import { FaceChoice } from "../FaceChoice";

export default function FaceCameraPanel({ faceCamera }: Devices) {
  return (
    <Drawer title="Reconhecimento facial" icon={ScanFace}>
      <FaceChoice faceCamera={faceCamera} />
    </Drawer>
  );
}
