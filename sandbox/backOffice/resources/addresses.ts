import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";

/** Finds addresses by postal code. The back office knows only those of the stores. */
export function addresses(routes: Routes, office: BackOffice): void {
  routes.get("/v1/address/search", (call) => {
    const zipcode = call.req.query("zipcode")?.replace(/\D/g, "");
    const address = office.data.stores.find((store) => store.address.postalCode === zipcode)?.address;
    if (!address) return refusal(call, 404, `CEP ${zipcode} não encontrado.`);
    const { streetAddress, neighborhood, city, cityCode, state } = address;
    return call.json({ address: streetAddress, district: neighborhood, city, cityCode, state });
  });
}
