import { localTime } from "../../src/foundation/json";
import { MathUtils } from "../../src/foundation/MathUtils";
import type { DownPaymentPlan, PaymentPlan, PaymentPlanEvent } from "../../src/payment/PaymentPlan";

/** Plans of one kind for some payment methods, whatever the amount. */
interface EventOffer {
  code: number;
  description: string;
  methods: string[];
  interestType: "STORE" | "AUTHORIZER";
  plans: PlanOffer[];
}

interface PlanOffer {
  description: string;
  instalments: number;
  /** Percentages of the amount. */
  discount?: number;
  charges?: number;
  downPayment?: number;
}

const BY_INSTALMENTS = ["TOTVSCARD_CREDIT_BOOK", "CONDUCTOR_CREDIT_BOOK", "INSTALLMENT_PLAN"];
const BY_STATEMENT = [
  "TOTVSCARD_CARD_STATEMENT",
  "CONDUCTOR_CARD_STATEMENT",
  "LEGACY_CLIENT",
  "VAK_PAY",
  "EMPLOYEEE_CARD",
  "COVENANT",
];

export function eventOffers(): EventOffer[] {
  const atOnce = { description: "À vista", instalments: 1 };
  return [
    { code: 1, description: "À vista", methods: ["CREDIT"], interestType: "AUTHORIZER", plans: [atOnce] },
    {
      code: 2,
      description: "Parcelado pela administradora do cartão",
      methods: ["CREDIT"],
      interestType: "AUTHORIZER",
      plans: plans(2, 12, "com juros da administradora"),
    },
    {
      code: 3,
      description: "Parcelado pela loja",
      methods: ["CREDIT_WITH_INSTALMENTS"],
      interestType: "STORE",
      plans: [
        { description: "Em 30 dias, com 5% de desconto", instalments: 1, discount: 5 },
        ...plans(2, 6, "sem juros"),
        ...plans(7, 12, "com juros de 8%", { charges: 8 }),
      ],
    },
    { code: 4, description: "À vista", methods: ["DEBIT"], interestType: "AUTHORIZER", plans: [atOnce] },
    {
      code: 5,
      description: "Carnê sem entrada",
      methods: BY_INSTALMENTS,
      interestType: "STORE",
      plans: plans(1, 12, "sem juros"),
    },
    {
      code: 6,
      description: "Carnê com entrada de 20%",
      methods: BY_INSTALMENTS,
      interestType: "STORE",
      plans: plans(2, 6, "mais entrada", { downPayment: 20 }),
    },
    {
      code: 7,
      description: "Próxima fatura",
      methods: BY_STATEMENT,
      interestType: "STORE",
      plans: [{ description: "Na próxima fatura", instalments: 1 }],
    },
    { code: 8, description: "À vista", methods: ["SITEF_QR"], interestType: "AUTHORIZER", plans: [atOnce] },
  ];
}

function plans(first: number, last: number, how: string, more: Partial<PlanOffer> = {}): PlanOffer[] {
  return Array.from({ length: last - first + 1 }, (_, place) => {
    const instalments = first + place;
    return { description: `${instalments}x ${how}`, instalments, ...more };
  });
}

/** The offer for this amount, in reais. */
export function eventFor(offer: EventOffer, value: number, today: Date): PaymentPlanEvent {
  const { code, description, interestType, plans } = offer;
  const planFor = ({ description, instalments: count, ...terms }: PlanOffer): PaymentPlan => {
    const part = (percentage = 0) => MathUtils.round((value * percentage) / 100);
    const downPaymentValue = part(terms.downPayment);
    const [charges, discount] = [part(terms.charges), part(terms.discount)];
    const totalValue = MathUtils.round(value + charges - discount);
    const instalments = instalmentsOf(totalValue - downPaymentValue, count, today);
    return {
      code: code * 100 + count,
      description,
      interestType,
      totalValue,
      instalments,
      firstInstalment: instalments[0],
      charges,
      discount,
      downPaymentValue,
      ...(downPaymentValue && { downPaymentPlans: [downPaymentPlan(code * 100, downPaymentValue, today)] }),
    };
  };
  return {
    code,
    description,
    priority: code,
    maxValue: value,
    processorCode: "1",
    paymentPlans: plans.map(planFor),
  };
}

function downPaymentPlan(code: number, totalValue: number, today: Date): DownPaymentPlan {
  const [firstInstalment] = instalmentsOf(totalValue, 1, today);
  return {
    code,
    description: "Entrada à vista",
    paymentMethods: ["CASH", "DEBIT", "CREDIT"],
    interestType: "STORE",
    totalValue,
    instalments: [firstInstalment],
    firstInstalment,
  };
}

/** One instalment a month. The first one also takes the cents that can't be divided. */
function instalmentsOf(value: number, count: number, today: Date) {
  const share = MathUtils.trunc(value / count);
  return Array.from({ length: count }, (_, number) => {
    const due = new Date(today);
    due.setMonth(due.getMonth() + number + 1);
    const instalmentValue = number ? share : MathUtils.round(value - share * (count - 1));
    return { number, dueDate: localTime(due), instalmentValue };
  });
}
