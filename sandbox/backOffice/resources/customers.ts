import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";

/** The people who buy here, by any of the ways to tell who somebody is. */
export function customers(routes: Routes, office: BackOffice): void {
  routes.get("/v1/customer/list", (call) => {
    const { searchType, searchValue } = call.req.query();
    const items = office.data.customers.filter(({ documentType, document, email, cardNumber }) => {
      if (searchType === "EMAIL") return email === searchValue;
      if (searchType === "TYPED_CARD" || searchType === "SCANNED_CARD") return cardNumber === searchValue;
      return documentType === searchType && document === searchValue;
    });
    return call.json({ items });
  });
}
