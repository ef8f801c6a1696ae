import { options } from "preact";

/**
 * Returns `redraw`. `draw` then runs once before the next frame, however often `redraw` is called. Every event that the
 * page handles calls it by itself.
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
  // Quick fingers and scanners that type may be faster than the next frame. For them the screen is drawn at once.
  window.addEventListener("pointerdown", drawNow, true);
  const isWaiting = (field: EventTarget | null) => field instanceof HTMLInputElement && field.readOnly;
  window.addEventListener(
    "keydown",
    ({ key, target }) => (key === "Enter" || isWaiting(target)) && drawNow(),
    true,
  );
  return redraw;
}
