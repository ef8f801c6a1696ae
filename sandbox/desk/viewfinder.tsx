import { render } from "preact";
import type { SimulatedCamera } from "../devices/simulatedCamera";
import { CodesToShow } from "./CodesToShow";
import { codesFor } from "./codes";

const preview = document.createElement("div");
preview.id = "viewfinder";

/** Lies where the preview of a real camera would. Without a desk beside the app, the codes to show are in it. */
export function drawViewfinder(camera: SimulatedCamera, besideDesk: boolean): void {
  if (!camera.options) {
    preview.remove();
    return;
  }
  const [left, top, right, bottom] = camera.margins.split("/").map((margin) => `${margin}px`);
  preview.style.inset = `${top} ${right} ${bottom} ${left}`;
  // Under an open window only what belongs to it can be touched.
  const place = [...document.querySelectorAll("dialog[open]")].at(-1) ?? document.body;
  if (preview.parentNode !== place) place.append(preview);
  render(besideDesk ? <Aim camera={camera} /> : <CodesToShow camera={camera} />, preview);
}

/** One tap is enough for whoever has not found the desk yet. */
function Aim({ camera }: { camera: SimulatedCamera }) {
  const [first] = codesFor(camera);
  return (
    <button type="button" onClick={() => first && camera.read(first.code)}>
      Toque para ler: {first?.name}
    </button>
  );
}
