import type { SaleInfo } from "../../src/catalog/SaleInfo";

export interface StockedProduct extends SaleInfo {
  /** The kit that brings it along. */
  kit?: string;
  batches?: string[];
}

/** What the store sells. */
export function products(): StockedProduct[] {
  return [
    shelf("1001", "Camiseta básica", 49.9, { automationCode: "7891000100103" }),
    shelf("1002", "Calça jeans", 159.9),
    shelf("1003", "Tênis de corrida", 299),
    shelf("2001", "Conjunto de treino", 89.9, { productType: "GROUP", kit: "2001" }),
    shelf("2002", "Meia esportiva", 19.9, { kit: "2001" }),
    shelf("2003", "Cesta sem itens", 59.9, { productType: "BUNDLE" }),
    shelf("3001", "Colírio", 32.5, { batchCodeRequired: true, batches: ["L100"] }),
    shelf("3002", "Parafuso", 0.35, {
      productType: "MINIMUM_SALE_UNIT",
      minimumSaleUnit: 50,
      saleUnit: "UN",
    }),
  ];
}

function shelf(productCode: string, name: string, price: number, more: Partial<StockedProduct> = {}) {
  const common = { productType: "COMMON", saleUnit: "PC", automationCode: `789100020${productCode}` };
  return { productCode, productDescription: name, unitValue: price, ...common, ...more };
}
