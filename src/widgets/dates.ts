/** "10/03/2027 14:07", as the store's clock shows it. */
export function dayAndTime(date: string | undefined, time: Intl.DateTimeFormatOptions = {}): string {
  if (!date) return "";
  const options = { hour: "2-digit", minute: "2-digit", ...time } as const;
  return `${day(date)} ${new Date(date).toLocaleTimeString("pt-BR", options)}`;
}

/** "10/03/2027" */
export function day(date: string | undefined): string {
  return date ? new Date(date).toLocaleDateString("pt-BR") : "";
}
