/** In milliseconds. Two characters with a shorter gap were not typed by a finger. */
const LONGEST_GAP = 80;
/** The length of the shortest barcode on a product. */
const SHORTEST_CODE = 8;

let typed = { at: 0, length: 0, before: "" };

/**
 * Protects a field for an amount from scanners that work as keyboards: they type into whatever field has the focus. It
 * undoes what they type. `<input onBeforeInput={refuseScans} />`
 */
export function refuseScans(event: InputEvent & { currentTarget: HTMLInputElement }): void {
  const { currentTarget: field, data, timeStamp } = event;
  if (timeStamp > typed.at + LONGEST_GAP) typed = { at: 0, length: 0, before: field.value };
  typed.at = timeStamp;
  typed.length += data?.length ?? 0;
  if (typed.length < SHORTEST_CODE) return;
  event.preventDefault();
  if (field.value === typed.before) return;
  field.value = typed.before;
  field.dispatchEvent(new Event("input", { bubbles: true }));
}
