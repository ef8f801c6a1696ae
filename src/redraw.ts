import { options } from "preact";

/**
 * Gives the `redraw` of what `draw` shows: it calls that before the next frame, once, however often it is asked.
 * Every event that the page handles asks for it by itself.
 */
export function redrawOnce(draw: () => void): () => void {
  let asked = false;
  const drawNow = () => {
    if (!asked) return;
    asked = false;
    draw();
  };
  const redraw = () => {
    if (asked) return;
    asked = true;
    requestAnimationFrame(drawNow);
  };
  const { event: redrawOthers = (event) => event } = options;
  options.event = (event) => {
    redraw();
    return redrawOthers(event);
  };
  // Impatient fingers and scanners that type are faster than the frames: they too find the screen as it is by now.
  window.addEventListener("pointerdown", drawNow, true);
  const isWaiting = (field: EventTarget | null) => field instanceof HTMLInputElement && field.readOnly;
  window.addEventListener(
    "keydown",
    ({ key, target }) => (key === "Enter" || isWaiting(target)) && drawNow(),
    true,
  );
  return redraw;
}
