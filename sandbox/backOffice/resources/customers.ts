import type { CartCustomer } from "../../../src/customer/CartCustomer";
import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";

/** The field for each type of search. All other types search by document. */
const searches: Record<string, keyof CartCustomer> = {
  EMAIL: "email",
  REGISTRATION: "registration",
  TYPED_CARD: "cardNumber",
  SCANNED_CARD: "cardNumber",
  CHIP: "cardNumber",
  READ_CARD: "cardNumber",
};

/** Finds customers by any of the ways to identify them. */
export function customers(routes: Routes, office: BackOffice): void {
  routes.get("/v1/customer/list", (call) => {
    const { searchType = "", searchValue } = call.req.query();
    const field = searches[searchType];
    const documentType = searchType === "CPF_REST" ? "CPF" : searchType;
    const items = office.data.customers.filter((customer) =>
      field
        ? customer[field] === searchValue
        : customer.documentType === documentType && customer.document === searchValue,
    );
    return call.json({ items });
  });

  routes.get("/v1/customer/discounts", (call) => {
    const customer = office.data.customers.find(({ document }) => document === call.req.query("document"));
    const value = customer?.employeeDiscountPercentage;
    return call.json({ discounts: value ? [{ value, source: "EMPLOYEE" }] : [] });
  });

  routes.post("/v1/customer", (call) => {
    const { customers } = office.data;
    const { body } = call.var;
    const known = customers.find(({ document }) => document === body.document);
    if (known) Object.assign(known, body);
    else customers.push({ ...body, customerId: `C${customers.length + 1}` });
    return call.body(null, 204);
  });

  routes.put("/v1/customer", (call) => {
    const { customerId } = call.var.body;
    const known = office.data.customers.find((customer) => customer.customerId === customerId);
    if (!known) return refusal(call, 404, "Cliente não cadastrado.");
    Object.assign(known, call.var.body);
    return call.body(null, 204);
  });
}
