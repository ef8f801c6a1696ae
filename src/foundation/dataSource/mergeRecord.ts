type Fields = Record<string, unknown>;

/**
 * Copies a stored record into the live one. Fields that the stored one lacks keep their live values, so that new
 * settings keep their defaults. In lists, too, only the places that were stored are replaced.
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
