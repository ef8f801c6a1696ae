const EVENTS = ["pointerdown", "pointermove", "keydown", "wheel", "touchstart", "touchmove", "scroll"];

/**
 * Calls back when the operator touches, types or scrolls anywhere in the page, but at most once a second: each call
 * draws the screen again, and a scrolling finger sends hundreds of events. The result stops it.
 */
export function onActivity(handler: () => void): () => void {
  let told = Number.NEGATIVE_INFINITY;
  const listener = () => {
    const now = performance.now();
    if (now - told < 1000) return;
    told = now;
    handler();
  };
  for (const event of EVENTS) window.addEventListener(event, listener, { capture: true, passive: true });
  return () => {
    for (const event of EVENTS) window.removeEventListener(event, listener, { capture: true });
  };
}
