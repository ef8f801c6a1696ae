const EVENTS = ["pointerdown", "pointermove", "keydown", "wheel", "touchstart", "touchmove", "scroll"];

/** A touch, key or scroll anywhere in the page; the result stops listening. */
export function onActivity(handler: () => void): () => void {
  for (const event of EVENTS) window.addEventListener(event, handler, { capture: true, passive: true });
  return () => {
    for (const event of EVENTS) window.removeEventListener(event, handler, { capture: true });
  };
}
