import type { BackOffice } from "../BackOffice";
import { type Routes, refusal } from "../calls";

/** Doctors' prescriptions. Each is sold once. */
export function prescriptions(routes: Routes, office: BackOffice): void {
  const find = (code: unknown) =>
    office.data.prescriptions.find((prescription) => prescription.code === code);

  routes.post("/v1/prescription/search", (call) => {
    const prescription = find(call.var.body.code);
    if (!prescription) return refusal(call, 404, "Receita não encontrada.");
    if (prescription.isSold) return refusal(call, 409, "Esta receita já foi atendida.");
    const items = prescription.items.map(({ productCode, quantity }) => {
      const product = office.data.products.find((each) => each.productCode === productCode);
      const { automationCode, productDescription } = product ?? {};
      return { code: productCode, automationCode, productDescription, quantity };
    });
    return call.json({ result: [{ code: prescription.code, items }] });
  });

  routes.post("/v1/prescription/confirmation", (call) => {
    const prescription = find(call.var.body.code);
    if (prescription) prescription.isSold = true;
    return call.json({});
  });
}
