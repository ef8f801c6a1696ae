import { Camera } from "lucide-preact";
import type { Devices } from "../../devices/simulatedDevices";
import { CodesToShow } from "../CodesToShow";
import { Panel } from "../Panel";

export default function CameraPanel({ camera }: Devices) {
  return (
    <Panel title="Câmera" icon={Camera}>
      {camera.options ? (
        <CodesToShow camera={camera} />
      ) : (
        <p>Fechada. O aplicativo a abre quando quer ler um código.</p>
      )}
    </Panel>
  );
}
