import { formatMoney } from "../foundation/money";

/** The question for the operator when the balance of a card or voucher is lower than the payment. */
export function partQuestion(what: string, balance: number): string {
  return `Saldo do ${what} é ${formatMoney(balance)} inferior ao valor do pagamento. Deseja prosseguir com o saldo como parte do pagamento?`;
}
