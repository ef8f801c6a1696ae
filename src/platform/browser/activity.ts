const EVENTS = ["pointerdown", "pointermove", "keydown", "wheel", "touchstart", "touchmove", "scroll"];

/**
 * A touch, key or scroll anywhere in the page, told at most once a second: the screen is drawn again each time,
 * and a finger that scrolls sends hundreds. The result stops listening.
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
