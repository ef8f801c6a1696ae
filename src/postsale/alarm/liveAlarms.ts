/** The notice about alarms that would still ring at the door, in the form of `marked`. */
export function liveAlarms(count: number): string {
  return `Alarmes ainda ligados: <b>${count}</b>.<br>Desligue-os em "Desativação Avulsa - RFID".`;
}
