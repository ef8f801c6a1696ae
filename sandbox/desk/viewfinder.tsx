import { render } from "preact";
import type { Devices } from "../devices/simulatedDevices";
import { Codes } from "./Codes";
import { codesFor } from "./codes";

const preview = document.createElement("div");
preview.id = "viewfinder";

/** Lies where the preview of a real camera would. Without a desk beside the app, the codes to show are in it. */
export function drawViewfinder(devices: Devices, besideDesk: boolean): void {
  const { camera } = devices;
  if (!camera.options) {
    preview.remove();
    return;
  }
  const [left, top, right, bottom] = camera.margins.split("/").map((margin) => `${margin}px`);
  preview.style.inset = `${top} ${right} ${bottom} ${left}`;
  // Under an open window only what belongs to it can be touched.
  const place = [...document.querySelectorAll("dialog[open]")].pop() ?? document.body;
  if (preview.parentNode !== place) place.append(preview);
  render(besideDesk ? <Aim {...devices} /> : <Codes {...devices} />, preview);
}

/** One tap is enough for whoever has not found the desk yet. */
function Aim(devices: Devices) {
  const [[first]] = Object.values(codesFor(devices));
  return (
    <button type="button" onClick={() => first && devices.camera.hold(first.code)}>
      Toque para ler: {first?.name}
    </button>
  );
}
