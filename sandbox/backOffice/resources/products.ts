import { isKit } from "../../../src/catalog/SaleInfo";
import { MathUtils } from "../../../src/foundation/MathUtils";
import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";
import type { StockedProduct } from "../products";

export function products(routes: Routes, office: BackOffice): void {
  routes.get("/v1/products/saleinfo", (call) => {
    const { code, groupCode, companyNumber, storeNumber } = call.req.query();
    if (!companyNumber || !storeNumber) return refusal(call, 400, "Informe a empresa e a loja.");
    const found = office.data.products.filter((product) =>
      groupCode ? product.kit === groupCode : [product.productCode, product.automationCode].includes(code),
    );
    return call.json({ items: found.map((product) => answerOf(office, product, Boolean(groupCode))) });
  });

  routes.get("/v1/products/saleinfo/summary", (call) => {
    const words = plain(call.req.query("description") ?? "").split(" ");
    const found = office.data.products.filter(({ productDescription }) =>
      words.every((word) => plain(productDescription).includes(word)),
    );
    return call.json({
      items: found.map((product) => ({ ...answerOf(office, product), productType: undefined })),
    });
  });

  routes.get("/v1/products/style-info", (call) => {
    const style = office.data.styles.find(({ code }) => code === call.req.query("styleCode"));
    if (!style) return refusal(call, 404, `Modelo ${call.req.query("styleCode")} não encontrado.`);
    const { name, definitions, model, permission } = style;
    const products = office.data.products.filter((product) => product.model === model);
    return call.json({
      name,
      definitions,
      products: products.map(({ productCode, specs }) => ({ productCode, specs })),
      additionalInfo: { IND_PERMITE_VENDA_MODELO: permission },
    });
  });

  routes.get("/v1/products/additional-info", (call) => {
    const pieces = office.data.products.filter(({ kit }) => kit === call.req.query("productCode")).length;
    return call.json({ additionalInfo: pieces ? { QTD_ITENS_KIT: String(pieces) } : {} });
  });

  routes.get("/v1/products/batch-validation", (call) => {
    const { productCode, batchCode } = call.req.query();
    const product = office.data.products.find((each) => each.productCode === productCode);
    return call.json({ validated: product?.batches?.includes(batchCode) ?? false });
  });

  routes.get("/v1/products/taxes", (call) => {
    const base = Number(call.req.query("baseValue"));
    const tax = (type: string, rate: number) => ({ type, rate, value: Math.round(base * rate) / 100 });
    return call.json([tax("ICMS", 18), tax("PIS", 1.65), tax("COFINS", 7.6)]);
  });
}

/**
 * The product as the app gets it. A kit costs as much as its members together. It is also a member of itself: there it
 * is an ordinary product.
 */
export function answerOf(
  office: BackOffice,
  { kit, batches, units, model, specs, ...product }: StockedProduct,
  asMember = false,
) {
  if (asMember) return { ...product, productType: "COMMON" };
  if (!isKit(product)) return product;
  const members = office.data.products.filter((each) => each.kit === kit);
  return { ...product, unitValue: members.reduce((sum, { unitValue }) => MathUtils.add(sum, unitValue), 0) };
}

/** The text without accents and capitals, for searches. */
export function plain(text: string): string {
  return text
    .normalize("NFD")
    .replace(/\p{Diacritic}/gu, "")
    .toLowerCase()
    .trim();
}
