import type { SaleInfo } from "../../src/catalog/SaleInfo";

export interface StockedProduct extends SaleInfo {
  /** The kit that contains this product. */
  kit?: string;
  batches?: string[];
  /** IMEIs or ICCIDs of the units in the store. */
  units?: string[];
  /** The model of which this is one variation. */
  model?: string;
  specs?: Record<string, string>;
}

export function products(): StockedProduct[] {
  return [
    ...clothes,
    ...shirts(),
    ...kits,
    ...pharmacy,
    ...hardware,
    ...electronics,
    ...jewellery,
    ...groceries,
    ...withoutPrice,
  ].map((product) => ({ ...product }));
}

const clothes = [
  shelf("1001", "Camiseta básica", 49.9, { ownBrand: true, weight: 0.18 }),
  shelf("1002", "Calça jeans", 159.9, { weight: 0.6 }),
  shelf("1003", "Tênis de corrida", 299, { saleUnit: "PR", weight: 0.8 }),
  shelf("1004", "Jaqueta corta-vento", 239.9, { promotionalPrice: true, weight: 0.4 }),
  shelf("1005", "Meia cano alto, kit com 3 pares", 39.9, { ownBrand: true, weight: 0.15 }),
  shelf("1006", "Cinto de couro", 89.9, { externalCode: "CT-0006", weight: 0.25 }),
  shelf("1007", "Boné", 59.9, { marketingCode: "70", weight: 0.1 }),
  shelf(
    "1008",
    "Camisa social slim fit manga longa em algodão egípcio fio 100 com punho duplo e colarinho italiano",
    349.9,
    { weight: 0.3 },
  ),
];

/** One model in every colour and size. */
function shirts(): StockedProduct[] {
  const variations = ["Azul", "Branca", "Preta"].flatMap((Cor) =>
    ["P", "M", "G", "GG"].map((Tamanho) => ({ Cor, Tamanho })),
  );
  return variations.map((specs, place) =>
    shelf(String(1101 + place), `Camisa polo ${specs.Cor.toLowerCase()} ${specs.Tamanho}`, 119.9, {
      model: "polo",
      specs,
      weight: 0.25,
    }),
  );
}

const kits = [
  shelf("2001", "Conjunto de treino", 89.9, { productType: "GROUP", kit: "2001" }),
  shelf("2002", "Meia esportiva", 19.9, { kit: "2001" }),
  shelf("2003", "Cesta sem itens", 59.9, { productType: "BUNDLE" }),
  shelf("2004", "Kit churrasco", 149.9, { productType: "BUNDLE", kit: "2004" }),
  shelf("2005", "Avental de churrasco", 45, { kit: "2004" }),
  shelf("2006", "Tábua de corte", 69.9, { kit: "2004" }),
  shelf("2007", "Bombons sortidos", 34.9, { productType: "ASSORTED" }),
];

const pharmacy = [
  shelf("3001", "Colírio", 32.5, { batchCodeRequired: true, batches: ["L100"] }),
  shelf("3003", "Antibiótico 500 mg, 21 comprimidos", 58.7, { productType: "PRESCRIPTION_CONTROLLED" }),
  shelf("3004", "Bombinha para asma", 47.2, { restrictions: [{ type: "INHALING" }] }),
  shelf("3005", "Vacina antigripal", 95, { batchCodeRequired: true, batches: ["V2701", "V2702"] }),
];

const hardware = [
  shelf("3002", "Parafuso", 0.35, { productType: "MINIMUM_SALE_UNIT", minimumSaleUnit: 50, saleUnit: "UN" }),
  shelf("3006", "Piso cerâmico 60 x 60", 42.9, {
    productType: "MINIMUM_SALE_UNIT",
    minimumSaleUnit: 2.16,
    saleUnit: "M2",
    weight: 15,
  }),
  shelf("3007", "Tábua de ipê", 129, { restrictions: [{ type: "DOF" }], weight: 6 }),
  shelf("3008", "Cabo flexível 2,5 mm", 3.49, { saleUnit: "M", weight: 0.03 }),
];

const electronics = [
  shelf("4001", "Celular", 1899, {
    serviceItemsAvailable: true,
    uuidInfo: { type: "IMEI", inputRequestType: "REQUIRED" },
    units: ["490154203237518", "356938035643809"],
    weight: 0.2,
  }),
  shelf("4002", "Fone sem fio", 259.9, {
    uuidInfo: { type: "IMEI", inputRequestType: "REQUIRED" },
    units: ["352099001761481"],
    weight: 0.05,
  }),
  shelf("4003", "Chip pré-pago", 15, {
    uuidInfo: { type: "ICCID", inputRequestType: "REQUIRED" },
    // The check digit of the second one is wrong.
    units: ["89551093000000000012", "89551093000000000029"],
  }),
  shelf("4004", "Televisor 55 polegadas", 2799, { serviceItemsAvailable: true, weight: 14.5 }),
  shelf("4005", "Geladeira frost free 400 litros", 3499, { productType: "ECOMMERCE", weight: 68 }),
];

const jewellery = [
  shelf("5001", "Par de brincos", 79.9, { productType: "PARTNER" }),
  shelf("5002", "Relógio de pulso", 459, {
    restrictions: [{ type: "GENERIC", warningMessage: "última peça" }],
  }),
];

const groceries = [
  shelf("6001", "Vinho tinto", 64.9, { restrictions: [{ type: "SALE_RESTRICTION" }] }),
  shelf("6002", "Faca de chef", 189, {
    restrictions: [{ type: "PERMISSION_RESTRICTION", requiredPermission: "price-change" }],
  }),
  shelf("6003", "Queijo minas", 39.9, {
    restrictions: [{ type: "BLOCKED", warningMessage: "lote recolhido pelo fabricante" }],
  }),
  shelf("6004", "Café em grãos 1 kg", 54.9, { promotionalPrice: true, weight: 1 }),
  shelf("6005", "Azeite extravirgem 500 ml", 44.9, { weight: 0.9 }),
];

const withoutPrice = [
  shelf("7001", "Coleção nova, ainda sem preço", undefined),
  shelf("7002", "Sacola de papel", 0),
];

function shelf(
  productCode: string,
  name: string,
  price: number | undefined,
  more: Partial<StockedProduct> = {},
): StockedProduct {
  return {
    productCode,
    automationCode: ean(`7891000${productCode}0`),
    productDescription: name,
    productType: "COMMON",
    saleUnit: "PC",
    ...(price !== undefined && { unitValue: price }),
    ...more,
  };
}

/** Completes twelve digits with the check digit of a barcode. */
function ean(digits: string): string {
  const sum = [...digits].reduce((total, digit, place) => total + Number(digit) * (place % 2 ? 3 : 1), 0);
  return digits + ((10 - (sum % 10)) % 10);
}

/** Models that are sold by choosing one variation after the other. */
export function styles() {
  const polo = { model: "polo", definitions: ["Cor", "Tamanho"] };
  return [
    { ...polo, code: "110", name: "Camisa polo", permission: "1" },
    { ...polo, code: "111", name: "Camisa polo, venda proibida", permission: "2" },
    { ...polo, code: "112", name: "Camisa polo, com autorização", permission: "3" },
  ];
}
