let start = { x: 0, y: 0 };

/** For an element over which a finger may go to the left. What scrolls sideways keeps such a movement to itself. */
export function onSwipeLeft(act: () => void) {
  return onSwipe(-1, act);
}

/** The same to the right. */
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
