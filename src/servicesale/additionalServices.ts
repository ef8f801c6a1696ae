const labels: Record<string, string> = {
  OTHER: "OUTROS",
  GIFT_CARD: "CARTÃO PRESENTE",
  LENDER_INSURANCE: "SEGURO PRESTAMISTA",
  PREPAID_CARD: "CARTAO PRÉ-PAGO",
  EXTENDED_WARRANTY: "GARANTIA ESTENDIDA",
  THEFT_FURTH_INSURANCE: "SEGURO ROUBO/FURTO",
  LABOR: "MÃO DE OBRA",
  PERSONAL_CREDIT: "CRÉDITO PESSOAL",
  FREIGHT: "FRETE",
};

/** The operators' name for a type of service; undefined for an unknown type. */
export function additionalServices(type: string | undefined): string | undefined {
  return labels[type ?? ""];
}
