/**
 * The body of a form request: every field, by name in ascending order; a field without a value is empty.
 * Sent and signed alike.
 */
export function encodeObjectURI(fields: Record<string, unknown>): string {
  return Object.keys(fields)
    .sort()
    .map((name) => `${encodeURIComponent(name)}=${encodeURIComponent(String(fields[name] ?? ""))}`)
    .join("&");
}
