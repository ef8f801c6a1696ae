import { render } from "preact";
import { APP_TYPE } from "../src/foundation/AppFields";
import { products } from "./backOffice/products";
import type { SimulatedCamera } from "./devices/simulatedCamera";

const storeSettings = {
  name: "QR Code da loja",
  code: JSON.stringify({ appType: APP_TYPE, storeNumber: "0012", cloudUrl: location.origin }),
};
const codesOfProducts = products().map(({ productDescription: name, automationCode: code = "" }) => ({
  name,
  code,
}));

const panel = document.createElement("div");
panel.style.cssText =
  "position: fixed; z-index: 5; height: auto; min-height: 9.5rem; overflow: auto; padding: 0.5rem; background: #2b3440; color: #fff";

/** Lies where the preview of a real camera would, and asks whoever tries the app what the camera sees. */
export function drawCameraPanel(camera: SimulatedCamera): void {
  // What the app closes or opens together with the camera is gone or there by the second frame.
  requestAnimationFrame(() => requestAnimationFrame(() => draw(camera)));
}

function draw(camera: SimulatedCamera): void {
  if (!camera.options) {
    panel.remove();
    return;
  }
  const [left, top, right, bottom] = camera.margins.split("/").map((margin) => `${margin}px`);
  panel.style.inset = `${top} ${right} ${bottom} ${left}`;
  // Under an open window only what belongs to it can be touched.
  const place = [...document.querySelectorAll("dialog[open]")].at(-1) ?? document.body;
  if (panel.parentNode !== place) place.append(panel);
  render(<Panel camera={camera} />, panel);
}

function Panel({ camera }: { camera: SimulatedCamera }) {
  const known = camera.options?.qrCode ? [storeSettings] : codesOfProducts;
  return (
    <form
      class="stack"
      aria-label="Câmera simulada"
      onSubmit={(event) => {
        event.preventDefault();
        const code = event.currentTarget.querySelector("input")?.value;
        if (code) camera.read(code);
      }}
    >
      <input aria-label="O que a câmera vê" placeholder="O que a câmera vê" autoComplete="off" />
      <button type="submit">Ler</button>
      {known.map(({ name, code }) => (
        <button type="button" key={name} onClick={() => camera.read(code)}>
          {name}
        </button>
      ))}
    </form>
  );
}
