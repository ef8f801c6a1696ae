/** The codes and names that the back office has for the payment methods. */
const methods = [
  { id: "CREDIT", code: "11", description: "Crédito" },
  { id: "CREDIT_WITH_INSTALMENTS", code: "11", description: "Crédito Parcelado Loja" },
  { id: "DEBIT", code: "9", description: "Débito" },
  { id: "CASH", code: "1", description: "Dinheiro" },
  { id: "TOTVSCARD_CREDIT_BOOK", code: "120", description: "Carnê Cliente" },
  { id: "TOTVSCARD_CARD_STATEMENT", code: "121", description: "Fatura Cliente" },
  { id: "CONDUCTOR_CREDIT_BOOK", code: "122", description: "Carnê Cliente (Lumo)" },
  { id: "CONDUCTOR_CARD_STATEMENT", code: "123", description: "Fatura Cliente (Lumo)" },
  { id: "LEGACY_CLIENT", code: "92", description: "Cartão Cliente" },
  { id: "GIFT_CARD", code: "1000", description: "Cartão Presente" },
  { id: "EMPLOYEEE_CARD", code: "6", description: "Associado" },
  { id: "COVENANT", code: "6", description: "Convênio" },
  { id: "VOUCHER_ASSURANT", code: "97", description: "Recompra" },
  { id: "VOUCHER_HALVIX", code: "69", description: "Voucher" },
  { id: "VOUCHER_GIVEX", code: "102", description: "Vale Troca" },
  { id: "VOUCHER_PROMO", code: "103", description: "Vale Troca" },
  { id: "VOUCHER_SAFE", code: "102", description: "Vale Troca Safe" },
  { id: "SITEF_QR", code: "125", description: "QR Sitef" },
  { id: "QR_QUOR", code: "130", description: "QR Quor" },
  { id: "PAYMENT_LINK", code: "132", description: "Link de Pagamento" },
  { id: "PAYMENT_LINK_CBR", code: "126", description: "Link de Pagamento SiTef (CBR)" },
  { id: "PAYMENT_LINK_TVL", code: "127", description: "Link de Pagamento SiTef (TVL)" },
  { id: "PAYMENT_LINK_DEBIT", code: "128", description: "Link de Pagamento SiTef (Débito)" },
  { id: "PAYMENT_LINK_CREDIT", code: "129", description: "Link de Pagamento SiTef (Crédito)" },
  { id: "PIX", code: "800", description: "Pix" },
];

export function getPaymentDescription(paymentCodeMethod: string): string {
  return methods.find(({ id }) => id === paymentCodeMethod)?.description ?? "Forma não identificada";
}

export function getPaymentCode(paymentCodeMethod: string): string | null {
  return methods.find(({ id }) => id === paymentCodeMethod)?.code ?? null;
}
