import { formatMoney } from "../foundation/money";

/** What the operator is asked when a card or voucher holds less than it is to pay. */
export function partQuestion(what: string, balance: number): string {
  return `Saldo do ${what} é ${formatMoney(balance)} inferior ao valor do pagamento. Deseja prosseguir com o saldo como parte do pagamento?`;
}
