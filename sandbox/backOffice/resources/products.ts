import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";
import type { StockedProduct } from "../products";

/** The store's products. */
export function products(routes: Routes, office: BackOffice): void {
  routes.get("/v1/products/saleinfo", (call) => {
    const { code, groupCode, companyNumber, storeNumber } = call.req.query();
    if (!companyNumber || !storeNumber) return refusal(call, 400, "Informe a empresa e a loja.");
    const found = office.data.products.filter((product) =>
      groupCode ? product.kit === groupCode : [product.productCode, product.automationCode].includes(code),
    );
    return call.json({ items: found.map((product) => answerOf(product, Boolean(groupCode))) });
  });

  routes.get("/v1/products/batch-validation", (call) => {
    const { productCode, batchCode } = call.req.query();
    const product = office.data.products.find((each) => each.productCode === productCode);
    return call.json({ validated: product?.batches?.includes(batchCode) ?? false });
  });
}

/** A kit is also a member of itself: as such it is an ordinary product. */
function answerOf({ kit, batches, ...product }: StockedProduct, asMember: boolean) {
  return asMember ? { ...product, productType: "COMMON" } : product;
}
