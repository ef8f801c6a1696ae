/**
 * The body of a form request, as it is sent and signed: all fields, sorted by name. A field without a value is empty.
 */
export function encodeObjectURI(fields: Record<string, unknown>): string {
  return Object.keys(fields)
    .sort()
    .map((name) => `${encodeURIComponent(name)}=${encodeURIComponent(String(fields[name] ?? ""))}`)
    .join("&");
}
