/** Where devices keep what belongs to no device. */
export function standIn(path: string): string {
  return new URL(`/sandbox/${path}`, globalThis.location?.href ?? "http://retaguarda").href;
}
