import type { CartCustomer } from "../customer/CartCustomer";

interface PromotionEvent {
  id: number;
  type: string;
  value: string;
}

export const PromoEventUtils = {
  /** The customer's data on which promotions may depend. */
  getCustomerEvents({ address, email }: CartCustomer = {}): PromotionEvent[] {
    const events: [id: number, type: string, value: string | undefined][] = [
      [17, "E-MAIL", email],
      [15, "TELEFONE", address?.phone?.replace(/[()-]/g, "")],
      [13, "CIDADE", address?.city],
      [14, "UF", address?.state],
      [12, "BAIRRO", address?.neighborhood],
    ];
    return events.flatMap(([id, type, value]) => (value ? { id, type, value } : []));
  },
};
