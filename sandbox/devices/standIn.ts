/** The address at which simulated devices keep data that outlives them. */
export function standIn(path: string): string {
  return new URL(`/sandbox/${path}`, globalThis.location?.href ?? "http://retaguarda").href;
}
