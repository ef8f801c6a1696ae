import type { Devices } from "../devices/simulatedDevices";

/** Shows a code to whatever reads in the app. When nothing reads, types it like a scanner that works as a keyboard. */
export function showCode({ camera, scanner, ct60, device, sled }: Devices, code: string): void {
  const field = document.activeElement;
  if (camera.options) camera.hold(code);
  else if (scanner.listens) scanner.read(code);
  else if (ct60.listens) ct60.read(code);
  else if (sled.listens) sled.scan(code);
  else if (field instanceof HTMLInputElement && field.matches(":read-write")) typeInto(field, code);
  else device.type(code);
}

function typeInto(field: HTMLInputElement, code: string): void {
  field.value = code;
  field.dispatchEvent(new Event("input", { bubbles: true }));
  field.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true }));
  field.form?.querySelector<HTMLElement>("[type=submit]")?.click();
}
