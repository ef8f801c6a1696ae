import { MathUtils } from "../../../src/foundation/MathUtils";
import type { AdditionalServicePlan } from "../../../src/servicesale/ServiceSaleService";
import type { Routes } from "../calls";

/** Warranties and insurances that are sold with products. */
export function services(routes: Routes): void {
  routes.post("/v1/warranty/search", (call) => call.json({ services: plansFor(call.var.body.unitValue) }));
}

/** The service plans for a product at this price. */
export function plansFor(unitValue: number): AdditionalServicePlan[] {
  return plans.map(({ share, ...plan }) => ({ ...plan, value: MathUtils.round(unitValue * share) }));
}

/** The price of each plan is a share of the product's price. */
const plans: (Omit<AdditionalServicePlan, "value"> & { share: number })[] = [
  plan("G12", "EXTENDED_WARRANTY", 12, 0.1, "Garantia estendida de 1 ano, com reparo ou troca do aparelho"),
  plan("G24", "EXTENDED_WARRANTY", 24, 0.17, "Garantia estendida de 2 anos, com reparo ou troca do aparelho"),
  plan("R12", "THEFT_FURTH_INSURANCE", 12, 0.15, "Seguro contra roubo e furto qualificado"),
  plan("I1", "LABOR", 3, 0.05, "Instalação por um técnico: contrate na assistência"),
];

function plan(id: string, type: string, warrantyPeriod: number, share: number, description: string) {
  return {
    id,
    uid: `EXT-${id}`,
    type,
    warrantyPeriod,
    share,
    description,
    branch: "Garantias",
    branchId: "71",
  };
}
