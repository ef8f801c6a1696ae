/** The fields that a store can make mandatory, by the name of the set in its setting. */
const sets: Record<string, string[]> = {
  DEFAULT: ["document", "name"],
  SET1: [
    "document",
    "stateRegistration",
    "name",
    "zipCode",
    "addressName",
    "addressNumber",
    "neighborhood",
    "city",
    "state",
  ],
  SET2: ["document", "email"],
  SET3: ["document", "name", "email"],
  SET4: ["document", "name", "email", "phone"],
  DOCUMENT: ["document"],
};

export function mandatoryFields(set: string | null): string[] {
  return Object.entries(sets).find(([name]) => name === set)?.[1] ?? [];
}
