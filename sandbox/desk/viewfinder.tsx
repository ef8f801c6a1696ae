import { render } from "preact";
import type { Devices } from "../devices/simulatedDevices";
import { Codes } from "./Codes";
import { codesFor } from "./codes";

const preview = document.createElement("div");
preview.id = "viewfinder";

/**
 * Draws the preview of the camera where a real one would lie. Without a desk beside the app, it contains the codes to
 * show.
 */
export function drawViewfinder(devices: Devices, besideDesk: boolean): void {
  const { camera } = devices;
  if (!camera.options) {
    preview.remove();
    return;
  }
  const [left, top, right, bottom] = camera.margins.split("/").map((margin) => `${margin}px`);
  preview.style.inset = `${top} ${right} ${bottom} ${left}`;
  // While a window is open, only its own elements can be tapped: the preview goes into it.
  const place = [...document.querySelectorAll("dialog[open]")].pop() ?? document.body;
  if (preview.parentNode !== place) place.append(preview);
  render(besideDesk ? <Aim {...devices} /> : <Codes {...devices} />, preview);
}

/** Reads a code with one tap, for people who have not found the desk yet. */
function Aim(devices: Devices) {
  const [[first]] = Object.values(codesFor(devices));
  return (
    <button type="button" onClick={() => first && devices.camera.hold(first.code)}>
      Toque para ler: {first?.name}
    </button>
  );
}
