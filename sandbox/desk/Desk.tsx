import { Barcode } from "lucide-preact";
import { type ComponentType, render } from "preact";
import type { Devices } from "../devices/simulatedDevices";
import { Codes } from "./Codes";
import "./desk.css";
import { drawFaceView } from "./faceView";
import { Panel } from "./Panel";
import { Phone } from "./Phone";
import { PrinterPanel } from "./PrinterPanel";
import { ReaderPanel } from "./ReaderPanel";
import { drawViewfinder } from "./viewfinder";

const drawers = import.meta.glob<ComponentType<Devices>>("./panels/*.tsx", {
  import: "default",
  eager: true,
});
const PLACE = "beside";

declare global {
  /** The devices around the app, for tests and the browser's console: `desk.network.line = "off"`. */
  var desk: Devices;
}

/**
 * Puts the app into a frame as large as a handheld, and the desk beside it. An open popup locks only the page in the
 * frame.
 */
export function openFrame(address: string): void {
  document.documentElement.className = "with-desk";
  document.body.className = "Quor";
  render(
    <>
      <iframe src={address} title="Aparelho" />
      <div id={PLACE} />
    </>,
    document.body,
  );
}

/**
 * Lays the devices of this page's app on the desk around its frame, if there is one. Returns the function that draws
 * them.
 */
export function layOut(devices: Devices): () => void {
  const board = document.createElement("main");
  window.frameElement?.ownerDocument.getElementById(PLACE)?.replaceChildren(board);
  Object.assign(board.ownerDocument.defaultView ?? window, { desk: devices });
  return () => {
    if (board.isConnected) render(<Desk devices={devices} />, board);
    drawViewfinder(devices, board.clientHeight > 0);
    drawFaceView(devices, board.clientHeight > 0);
  };
}

function Desk({ devices }: { devices: Devices }) {
  return (
    <>
      <div>
        <header>
          <h1>Bancada</h1>
          <p>
            Entre como operador ou supervisor, com a senha 1234, e toque num produto para vendê-lo. Os
            aparelhos funcionam automaticamente; aqui você também pode controlá-los.
          </p>
        </header>
        <Panel title="Códigos" icon={Barcode}>
          <Codes {...devices} />
        </Panel>
        {Object.keys(devices).map((name) => {
          const Device = drawers[`./panels/${name}.tsx`];
          return Device && <Device key={name} {...devices} />;
        })}
      </div>
      <div>
        <ReaderPanel {...devices} />
        <Phone />
        <PrinterPanel {...devices} />
      </div>
    </>
  );
}
