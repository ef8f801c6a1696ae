import { options } from "preact";

/**
 * Gives the one `redraw` of a page: it calls `draw` before the next frame, once, however often it is asked.
 * Every event that the page handles asks for it by itself.
 */
export function redrawOnce(draw: () => void): () => void {
  let asked = false;
  const redraw = () => {
    if (asked) return;
    asked = true;
    requestAnimationFrame(() => {
      asked = false;
      draw();
    });
  };
  options.event = (event) => {
    redraw();
    return event;
  };
  return redraw;
}
