/** The day on which something happened in the store: "10/03/2027". */
export function dayOf(time: Date | string): string {
  return new Date(time).toLocaleDateString("pt-BR", { timeZone: "America/Sao_Paulo" });
}

/**
 * The store's midnight at the start of the day that a device asks for. The device sends its own midnight, and may be in
 * another time zone.
 */
export function startOf(asked: string): Date {
  return new Date(`${asked.slice(0, 10)}T00:00:00-03:00`);
}
