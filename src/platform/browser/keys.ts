type Handler = (key: string) => boolean;

const handlers: Handler[] = [];

/**
 * Keys anywhere in the page but in a field. The newest handler is asked first; of a key that one of them takes nothing
 * else in the page hears.
 */
export function onKey(handler: Handler): () => void {
  // Once, however often it is said.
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
