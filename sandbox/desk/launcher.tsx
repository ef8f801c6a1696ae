import { render } from "preact";
import type { SimulatedDevice } from "../devices/simulatedDevice";

const CLOSED = "#fechado";

/** The handheld's part in the app's life: it covers the app until that is ready, and closes it on request. */
export function launchOn(device: SimulatedDevice): void {
  document.body.dataset.splash = "";
  device.hideSplash = hideSplash;
  device.exitApp = () => leaveTo(CLOSED);
}

export function hideSplash(): void {
  delete document.body.dataset.splash;
}

/** Whether the app has closed itself, and nobody has opened it since. */
export function isClosed(): boolean {
  return location.hash === CLOSED;
}

export function showIcon(): void {
  hideSplash();
  document.body.className = "Quor closed";
  render(
    <button type="submit" onClick={() => leaveTo("")}>
      Abrir Halvix Mobile
    </button>,
    document.body,
  );
}

function leaveTo(hash: string): void {
  location.hash = hash;
  location.reload();
}
