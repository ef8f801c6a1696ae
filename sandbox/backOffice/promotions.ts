import type { CartDiscount } from "../../src/cart/CartDiscount";
import type { CartPromotion } from "../../src/discount/CartPromotion";
import type { PromotionDiscount, PromotionResponse } from "../../src/discount/PromotionEngine";
import type { PromotionRequest } from "../../src/discount/promotionRequest";
import { MathUtils } from "../../src/foundation/MathUtils";

type Sale = PromotionRequest["sale"];
type Line = Pick<Sale["fiscalItems"][number], "productCode" | "quantitySold" | "sequenceId" | "totalValue">;

/** A promotion of the store. It is calculated from the prices before all discounts. */
interface Promotion {
  code: string;
  description: string;
  /** The discount in reais or, with `inPercent`, in percent. It lowers the whole sale, or each line that earns it. */
  value?: number;
  inPercent?: boolean;
  gift?: string;

  /** Earned by a line with so many units of a product, by products for so many reais, or by a coupon. */
  units?: { productCode: string; atLeast: number };
  from?: number;
  coupon?: string;
  /** Earned by a payment of this method, or only when it pays the whole sale. */
  method?: string;
  paysAll?: boolean;
  isFirstPurchase?: boolean;
}

const promotions: Promotion[] = [
  {
    code: "501",
    description: "Leve 3 camisetas básicas e ganhe R$ 10,00",
    value: 10,
    units: { productCode: "1001", atLeast: 3 },
  },
  { code: "502", description: "R$ 15,00 a partir de R$ 300,00", value: 15, from: 300 },
  { code: "503", description: "Brinde a partir de R$ 500,00", gift: "Sacola térmica", from: 500 },
  { code: "504", description: "R$ 20,00 no crédito", value: 20, method: "CREDIT", paysAll: true },
  { code: "505", description: "R$ 5,00 no débito", value: 5, method: "DEBIT" },
  { code: "506", description: "R$ 5,00 com o cupom 3030", value: 5, coupon: "3030" },
  {
    code: "507",
    description: "10% na primeira compra com Vak Pay",
    value: 10,
    inPercent: true,
    method: "VAK_PAY",
    isFirstPurchase: true,
  },
];

const costOf = (lines: Line[]) => lines.reduce((sum, { totalValue }) => MathUtils.add(sum, totalValue), 0);
const isEarnedBy = ({ units }: Promotion, line: Line) =>
  line.productCode === units?.productCode && line.quantitySold >= units.atLeast;

/**
 * The promotion engine's answer: calculates the sale with its payments, and returns discounts from elsewhere as they
 * came.
 */
export function reckon({ sale }: PromotionRequest): PromotionResponse {
  const { fiscalItems: lines } = sale;
  const discounts: PromotionDiscount[] = [
    ...sale.discounts.filter(isOfOther).map((discount) => returned(discount, { type: "COUPON" })),
    ...lines.flatMap(({ discounts, sequenceId }) =>
      discounts.filter(isOfOther).map((discount) => returned(discount, { type: "PRODUCT", sequenceId })),
    ),
  ];
  for (const promotion of promotions) {
    const { code, description, inPercent, units, value } = promotion;
    const given = { source: { type: "CAMPAING", code, description }, type: inPercent ? "PERCENT" : "VALUE" };
    if (!value) continue;
    if (units)
      for (const { sequenceId } of lines.filter((line) => isEarnedBy(promotion, line)))
        discounts.push({ ...given, target: { type: "PRODUCT", sequenceId }, value });
    else if (isEarned(promotion, sale)) discounts.push({ ...given, target: { type: "COUPON" }, value });
  }
  const isNear = (promotion: Promotion) =>
    lines.some((line) => line.productCode === promotion.units?.productCode && !isEarnedBy(promotion, line));
  return {
    discounts,
    suggestions: promotions.filter(isNear).map(({ description: descriptor }) => ({ descriptor })),
    giftBenefits: promotions.flatMap((each) =>
      each.gift && isEarned(each, sale) ? { giftType: each.gift } : [],
    ),
  };
}

function isEarned(promotion: Promotion, { coupons, fiscalItems, ...sale }: Sale): boolean {
  const { code, coupon, from, isFirstPurchase, method, paysAll, value = 0 } = promotion;
  if (from) return costOf(fiscalItems) >= from;
  if (coupon) return coupons.some(({ barcode }) => barcode === coupon);

  const { discounts, paymentInitRequest: next, salePayments = [], totalValue } = sale;
  const payments = next ? [...salePayments, next] : salePayments;
  const byMethod = payments.filter(({ paymentCodeMethod }) => paymentCodeMethod === method);
  if (isFirstPurchase) return byMethod.some(({ firstPurchase }) => firstPurchase);
  if (!paysAll) return byMethod.length > 0;
  // The discount counts only after the payment: until then the full price is due.
  const isGiven = discounts.some(({ indentifierCode }) => indentifierCode === code);
  const due = MathUtils.add(totalValue, (isGiven ? value : 0) - (next ? 0 : value));
  const paid = byMethod.reduce((sum, { paymentValue }) => MathUtils.add(sum, paymentValue), 0);
  // A finished payment has to fit exactly: nobody gets money back.
  const isWhole = next ? paid >= due : paid === due;
  return byMethod.length > 0 && byMethod.length === payments.length && isWhole;
}

function isOfOther({ source }: CartDiscount): boolean {
  return source !== "CAMPAING";
}

function returned(discount: CartDiscount, target: PromotionDiscount["target"]): PromotionDiscount {
  const { indentifierCode, externalId: code = indentifierCode, source, type, value } = discount;
  return { source: { type: source, code }, target, value, type };
}

/** The older campaign server's answer. It knows no coupons, and some of its campaigns wait for a payment. */
export function campaignsFor(lines: Line[]): CartPromotion[] {
  // A sale of services gets no discount.
  if (!lines.length) return [];
  return promotions.flatMap((promotion) => {
    const { code: codeCampaign, coupon, from, gift, isFirstPurchase, method, paysAll, value } = promotion;
    const earning = lines.filter((line) => isEarnedBy(promotion, line));
    if (earning.length)
      return {
        codeCampaign,
        products: earning.map(({ sequenceId, quantitySold }) => ({
          unitDiscount: value ?? 0,
          sequencialItem: sequenceId,
          quantitySold,
        })),
      };
    if (from && costOf(lines) >= from)
      return { codeCampaign, couponDiscount: value ?? 0, giftsQuantity: gift ? 1 : 0 };
    if (!method || isFirstPurchase || coupon) return [];
    const payments = [{ formCode: method }];
    const allowedPartialPayment = !paysAll;
    return { codeCampaign, couponDiscount: value, campaignPayment: true, payments, allowedPartialPayment };
  });
}
