let start = { x: 0, y: 0 };

/** Handles a swipe to the left over an element. Inside an element that scrolls sideways, such a movement only scrolls. */
export function onSwipeLeft(act: () => void) {
  return onSwipe(-1, act);
}

/** Handles a swipe to the right over an element. */
export function onSwipeRight(act: () => void) {
  return onSwipe(1, act);
}

function onSwipe(direction: 1 | -1, act: () => void) {
  return {
    onPointerDown({ clientX: x, clientY: y }: PointerEvent) {
      start = { x, y };
    },
    onPointerUp({ pointerType, clientX, clientY }: PointerEvent) {
      const across = direction * (clientX - start.x);
      const down = Math.abs(clientY - start.y);
      if (pointerType === "touch" && across > 60 && across > 2 * down) act();
    },
  };
}
