type Fields = Record<string, unknown>;

/**
 * Puts a stored record into the live one, in place. What the stored one lacks keeps its live value, so that the
 * defaults of a newer version survive; of a list, too, only the places that were stored are replaced.
 */
export function mergeRecord(live: object, stored: object): void {
  const target = live as Fields;
  for (const [name, value] of Object.entries(stored)) {
    if (Array.isArray(value)) {
      const list = Array.isArray(target[name]) ? target[name] : [];
      list.splice(0, value.length, ...value);
      target[name] = list;
    } else if (isRecord(value)) {
      if (!isRecord(target[name])) target[name] = {};
      mergeRecord(target[name] as Fields, value);
    } else {
      target[name] = value;
    }
  }
}

function isRecord(value: unknown): value is Fields {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}
