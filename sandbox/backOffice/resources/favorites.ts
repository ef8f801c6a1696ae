import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";
import { answerOf } from "./products";

const PAGE_SIZE = 10;

/** The favourite products of each operator. */
export function favorites(routes: Routes, office: BackOffice): void {
  const entry = (code: string) => {
    const product = office.data.products.find(({ productCode }) => productCode === code);
    return {
      productCode: code,
      productDescription: product?.productDescription,
      item: product && answerOf(office, product),
    };
  };

  routes.get("/v1/favorites/products/search", (call) => {
    const { searchValue = "", pageNumber = "1" } = call.req.query();
    const codes = office.data.favorites[searchValue] ?? [];
    const start = (Number(pageNumber) - 1) * PAGE_SIZE;
    return call.json({
      favorites: codes.slice(start, start + PAGE_SIZE).map(entry),
      metaData: {
        pageNumber: Number(pageNumber),
        pageSize: PAGE_SIZE,
        totalPages: Math.ceil(codes.length / PAGE_SIZE),
        totalCount: codes.length,
      },
    });
  });

  routes.post("/v1/favorites/products/create", (call) => {
    const { productCode, operatorCode } = call.var.body;
    const { favorites } = office.data;
    favorites[operatorCode] = [productCode, ...(favorites[operatorCode] ?? [])];
    return call.json({ favorite: entry(productCode) });
  });

  routes.post("/v1/favorites/products/delete", (call) => {
    const { productCode, operatorCode } = call.var.body;
    const { favorites } = office.data;
    favorites[operatorCode] = (favorites[operatorCode] ?? []).filter((code) => code !== productCode);
    return call.body(null, 204);
  });
}
