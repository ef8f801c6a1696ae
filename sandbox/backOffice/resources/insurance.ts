import { MathUtils } from "../../../src/foundation/MathUtils";
import type { Instalment } from "../../../src/payment/PaymentPlan";
import type { BackOffice } from "../BackOffice";
import type { Call, Routes } from "../calls";
import { settle } from "../payments";

/** The price as a part of the insured amount. */
const PRICE = 0.02;

/** Payment-protection insurance: it pays a customer's instalments when he can't. */
export function insurance(routes: Routes, office: BackOffice): void {
  const insurer = (call: Call) => call.req.header("Service-Provider") ?? "";

  routes.post("/v1/insurance/simulate", (call) => {
    const simulation = ({ saleValue, numberOfInstallments: count, plans }: SimulatedPlan) => ({
      insuranceDatas: plans.map((event) => ({ event })),
      insuranceInstallments: Array.from({ length: count }, (_, place) => ({
        installmentNumber: place + 1,
        installmentValue: MathUtils.round((saleValue * PRICE) / count),
      })),
    });
    return call.json({
      insuranceSimulations: call.var.body.events.map(simulation),
      holderBirthday: "1980-05-20",
      holderGender: "F",
      insuranceCode: "SP01",
      affinityClient: "A7",
    });
  });

  routes.post("/v1/insurance/simulate-plan", (call) => {
    const { paymentPlan } = call.var.body;
    const share = MathUtils.round((paymentPlan.totalValue * PRICE) / paymentPlan.instalments.length);
    const instalments = paymentPlan.instalments.map((instalment: Instalment) => ({
      ...instalment,
      instalmentOriginalValue: instalment.instalmentValue,
      insuranceValue: share,
      instalmentValue: MathUtils.add(instalment.instalmentValue, share),
    }));
    const insuranceTotalValue = MathUtils.multiply(share, instalments.length);
    const totalValue = MathUtils.add(paymentPlan.totalValue, insuranceTotalValue);
    const insured = { insuranceCode: "SP01", insuranceTotalValue, insurancePaymentValue: share };
    const insuredPaymentPlan = {
      ...paymentPlan,
      ...insured,
      totalValue,
      instalments,
      firstInstalment: instalments[0],
    };
    return call.json({ data: { insuredPaymentPlan } });
  });

  routes.post("/v1/insurance/authorize", (call) => {
    const { books } = office.data;
    const nsuCode = `S${books.entries.length + 1}`;
    const insuranceTotalValue = MathUtils.round(call.var.body.insuranceValue * PRICE);
    books.write("authorise", insurer(call), nsuCode, insuranceTotalValue);
    return call.json({
      nsuCode,
      insuranceData: { code: "SP01" },
      insuranceQuote: { insuranceCoverageQuoteItems: { insuranceTotalValue, iofTotalValue: 0 } },
      insuranceEffectiveNumber: "E1",
      contractInfo: "Seguro Prestamista",
      policyNumber: "P1",
      serialNumber: "N1",
      luckyNumber: "77",
    });
  });

  routes.post("/v1/insurance/get-ticket-text", (call) => call.json({}));

  routes.post("/v1/insurance/cancel", (call) =>
    settle(call, office, "undo", insurer(call), call.var.body.operationNsu),
  );
}

interface SimulatedPlan {
  saleValue: number;
  numberOfInstallments: number;
  plans: unknown[];
}
