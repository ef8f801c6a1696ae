import type { BackOffice } from "../BackOffice";
import type { Routes } from "../calls";

/** The sellers and operators of the store. */
export function users(routes: Routes, office: BackOffice): void {
  routes.get("/v1/seller/show", (call) => {
    const login = call.req.query("login");
    return call.json({ sellers: office.data.sellers.filter((seller) => seller.login === login) });
  });

  routes.post("/v1/users/list", (call) =>
    call.json({ users: office.data.users.map(({ id, name }) => ({ id, name })) }),
  );
}
