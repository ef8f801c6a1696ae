import type { DiscountRuleType } from "../../src/discount/DiscountService";

interface RulesOfProduct {
  /** Rules without a product are for the whole sale. */
  productCode?: string;
  types: DiscountRuleType[];
}

/** Discounts that operators may give. */
export function discountRules(): RulesOfProduct[] {
  return [
    {
      productCode: "1002",
      types: [
        {
          code: "1",
          description: "Negociação",
          discountRules: [
            { code: "7", description: "Peça de mostruário", discount: { min: 1, max: 25, type: "PERCENT" } },
          ],
        },
      ],
    },
    {
      productCode: "1003",
      types: [
        {
          code: "1",
          description: "Negociação",
          discountRules: [
            { code: "8", description: "Caixa danificada", discount: { min: 5, max: 30, type: "VALUE" } },
            {
              code: "9",
              description: "Cliente da casa",
              roleBasedDiscounts: [
                { roleId: "OPERADOR", percentage: { max: 5 } },
                { roleId: "SUPERVISOR", value: { max: 20 }, percentage: { max: 15 } },
              ],
            },
            {
              code: "10",
              description: "Última numeração",
              hidden: true,
              discount: { max: 40, type: "PERCENT" },
            },
          ],
        },
        {
          code: "2",
          description: "Preço da concorrência",
          discountRules: [
            {
              code: "11",
              description: "Anúncio apresentado pelo cliente, com foto, endereço da loja e data",
              discount: { max: 100, type: "VALUE" },
            },
          ],
        },
      ],
    },
    { productCode: "1004", types: [{ code: "1", description: "Negociação", discountRules: [] }] },
    {
      types: [
        {
          code: "3",
          description: "Fechamento da venda",
          discountRules: [
            { code: "12", description: "Arredondamento", discount: { min: 1, max: 20, type: "VALUE" } },
          ],
        },
      ],
    },
  ];
}
