type Handler = (key: string) => boolean;

const handlers: Handler[] = [];

/**
 * Calls back for a key that is pressed anywhere in the page but in a field. The newest handler is asked first. A key
 * that a handler takes reaches nothing else in the page. The result removes the handler.
 */
export function onKey(handler: Handler): () => void {
  // The browser adds the same listener only once.
  window.addEventListener("keydown", listen, true);
  handlers.unshift(handler);
  return () => void handlers.splice(handlers.indexOf(handler), 1);
}

function listen(event: KeyboardEvent): void {
  const { altKey, ctrlKey, key, metaKey, target } = event;
  if (altKey || ctrlKey || metaKey || (target as Element).matches(":read-write, select")) return;
  if (!handlers.some((handler) => handler(key))) return;
  event.preventDefault();
  event.stopPropagation();
}
