/** Keys anywhere in the page but in a text field. Of a key that the handler takes nothing else in the page hears. */
export function onKey(handler: (key: string) => boolean): () => void {
  const listener = (event: KeyboardEvent) => {
    const { altKey, ctrlKey, key, metaKey, target } = event;
    if (altKey || ctrlKey || metaKey || (target as Element).matches(":read-write")) return;
    if (!handler(key)) return;
    event.preventDefault();
    event.stopPropagation();
  };
  window.addEventListener("keydown", listener, true);
  return () => window.removeEventListener("keydown", listener, true);
}
