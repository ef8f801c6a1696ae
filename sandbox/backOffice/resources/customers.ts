import type { CartCustomer } from "../../../src/customer/CartCustomer";
import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";

/** Every other type of search is one of documents. */
const searches: Record<string, keyof CartCustomer> = {
  EMAIL: "email",
  REGISTRATION: "registration",
  TYPED_CARD: "cardNumber",
  SCANNED_CARD: "cardNumber",
};

/** The people who buy here, by any of the ways to tell who somebody is. */
export function customers(routes: Routes, office: BackOffice): void {
  routes.get("/v1/customer/list", (call) => {
    const { searchType = "", searchValue } = call.req.query();
    const field = searches[searchType];
    const items = office.data.customers.filter((customer) =>
      field
        ? customer[field] === searchValue
        : customer.documentType === searchType && customer.document === searchValue,
    );
    return call.json({ items });
  });
}
