import type { ReturnRequest } from "../../../src/postsale/Transaction";
import type { BackOffice } from "../BackOffice";
import { type Call, type Routes, refusal } from "../calls";
import { returnDocument } from "../documents/return";
import { needsSupervisor, obstacleTo, takeBack } from "../returns";

const reasons = [
  { code: 1, description: "Defeito no produto" },
  { code: 2, description: "Arrependimento da compra" },
  { code: 3, description: "Erro do operador" },
];

/** Takes goods back, each unit only once. */
export function returns(routes: Routes, office: BackOffice): void {
  const register = (call: Call, requests: ReturnRequest[]) => {
    for (const request of requests) {
      const obstacle = obstacleTo(office, request);
      if (obstacle) return refusal(call, 409, obstacle);
    }
    const vouchers = requests.map((request) => takeBack(office, request));
    return call.json(returnDocument(office, requests, vouchers));
  };
  routes.get("/v1/returns/reasons", (call) => call.json({ reasons }));
  routes.post("/v1/returns/return", (call) => register(call, [call.var.body]));
  routes.post("/v1/returns/batch-return", (call) => register(call, call.var.body.returnRequests));
  routes.put("/v1/returns/validate-return", (call) => {
    const obstacle = obstacleTo(office, call.var.body);
    if (obstacle) return refusal(call, 409, obstacle);
    return needsSupervisor(office, call.var.body)
      ? refusal(call, 403, "Produto sem cupom de compra")
      : call.json({});
  });
}
