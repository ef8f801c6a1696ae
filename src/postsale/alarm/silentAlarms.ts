/** The notice about returned goods that anybody could take out of the store, in the form of `marked`. */
export function silentAlarms(count: number): string {
  return `Produtos devolvidos com o alarme desligado: <b>${count}</b>.<br>Ligue-o em "Ativação Avulsa - RFID".`;
}
