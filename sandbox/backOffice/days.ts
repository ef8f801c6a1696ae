/** The day on which something happened in the store: "10/03/2027". */
export function dayOf(time: Date | string): string {
  return new Date(time).toLocaleDateString("pt-BR", { timeZone: "America/Sao_Paulo" });
}
