/** Milliseconds between two characters: no finger is as quick. */
const LONGEST_GAP = 80;
/** Characters of the shortest barcode on a product. */
const SHORTEST_CODE = 8;

let typed = { at: 0, length: 0, before: "" };

/**
 * For a field that takes an amount: a scanner that works as a keyboard types into whatever has the focus, and what it
 * typed is undone. `<input onBeforeInput={refuseScans} />`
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
