import type { Digits } from "../foundation/BaseConfig";
import { MathUtils } from "../foundation/MathUtils";
import { amountIn } from "../foundation/values";

type ProductType =
  /** Sold in packages of `minimumSaleUnit`. */
  | "MINIMUM_SALE_UNIT"
  /** Kits: their members are added together. */
  | "GROUP"
  | "BUNDLE"
  /** Sold as a pair of labels. */
  | "PARTNER"
  /** Never sold by showrooming. */
  | "ASSORTED"
  /** Sold by showrooming only. */
  | "ECOMMERCE"
  /** A medicine that is checked against prescriptions. */
  | "PRESCRIPTION_CONTROLLED";

export type RestrictionType =
  "DOF" | "SALE_RESTRICTION" | "INHALING" | "GENERIC" | "PERMISSION_RESTRICTION" | "BLOCKED";

export interface ProductRestriction {
  type: RestrictionType;
  /** The reason, in the back office's words. */
  warningMessage?: string;
  /** What the operator, or a supervisor, must be allowed to do. */
  requiredPermission?: string;
}

/** Why a product with one of these restrictions is not sold to somebody whom nobody knows. */
export const strangerRefusals = {
  DOF: "Produto de Origem Florestal. Identificação do cliente obrigatória.",
  SALE_RESTRICTION: "VENDA PROIBIDA PARA MENORES DE 18 ANOS. Identificação do cliente OBRIGATÓRIA",
};

/** One unit among its equals, by its IMEI or ICCID. */
export interface ItemUuid {
  type?: string;
  value: string;
}

/** Stock kept back for a sale or an order. */
export interface InventoryReservation {
  groupId: Digits;
  provider?: string;
  origin?: {
    type: "SALE" | "ORDER";
    /** The number of the sale or of the order. */
    id: Digits;
    companyNumber?: Digits;
    storeNumber?: Digits;
    terminalNumber?: Digits;
    date?: string;
  };
}

export interface ProductMedia {
  url: string;
  mimeType: string;
  /** False: the bytes are fetched from the back office's media resource. */
  absoluteUrl?: boolean;
  videoStream?: string;
  width?: number;
  height?: number;
}

/**
 * A product as every search gives it, with what the screens add before it enters the cart. The back office
 * sends more than these fields; all of them stay with the record and go back with the sale.
 */
export interface SaleInfo {
  productCode: string;
  /** The EAN. */
  automationCode?: string;
  externalCode?: string;
  productDescription: string;
  /** Absent in a summary, which must be searched again before it is sold. */
  productType?: ProductType | (string & Record<never, never>);
  saleUnit?: string;
  minimumSaleUnit?: number;
  /** Absent or 0: no price, not for sale. */
  unitValue?: number;
  promotionalPrice?: unknown;
  ownBrand?: unknown;
  marketingCode?: string;
  weight?: number;
  /** Warranties and insurances can be sold with it. */
  serviceItemsAvailable?: boolean;
  batchCodeRequired?: boolean;
  restrictions?: ProductRestriction[];
  /** Sold by identified unit; "REQUIRED": only with its identifier. */
  uuidInfo?: { type: string; inputRequestType?: string };
  lineItemTaxes?: unknown[];
  /** "S" for a service. */
  printerInput?: string;

  /** In sale units, with up to three decimals. */
  quantitySold?: number;
  itemUuid?: ItemUuid;
  inventory?: InventoryReservation;
  /** Shared by the members of one kit. */
  groupCode?: Digits;
  soldByStyle?: boolean;
  media?: ProductMedia[];
  productDetails?: { details?: string; fullDetails?: string };
  /** The EPC of its alarm tag, as it was read. */
  epcTag?: string;
  /** Sold here, delivered or picked up elsewhere. */
  showrooming?: boolean;
  batchCode?: string;
}

/** The least that can be sold of it: one unit or one package. */
export function startingQuantity({ productType, minimumSaleUnit }: SaleInfo): number {
  return (productType === "MINIMUM_SALE_UNIT" && amountIn(minimumSaleUnit)) || 1;
}

/** Whether its members are sold in its place. */
export function isKit({ productType }: SaleInfo): boolean {
  return productType === "GROUP" || productType === "BUNDLE";
}

/** What so many kits have of this member: whole packages, where it is sold in packages. */
export function quantityInKit(member: SaleInfo, { quantitySold }: SaleInfo): number {
  return MathUtils.multiply(startingQuantity(member), quantitySold, 3);
}

export function isRestricted(
  { restrictions }: Pick<SaleInfo, "restrictions">,
  type: RestrictionType,
): boolean {
  return restrictions?.some((restriction) => restriction.type === type) ?? false;
}

/** Whether it is sold only with the number of its unit. */
export function isNumbered({ uuidInfo }: SaleInfo): boolean {
  return uuidInfo?.inputRequestType === "REQUIRED";
}

/**
 * Whether somebody has to give its number or to allow it, so that nothing sells it in passing. What else restricts a
 * product is found before the payment, too.
 */
export function isAskedAbout(product: SaleInfo): boolean {
  return isNumbered(product) || isRestricted(product, "PERMISSION_RESTRICTION");
}

/** A product as an answer gives it, with numbers where sums need them, in the least quantity that can be sold. */
export function sellable(product: SaleInfo): SaleInfo {
  const quantitySold = startingQuantity(product);
  const packages = product.productType === "MINIMUM_SALE_UNIT" && { minimumSaleUnit: quantitySold };
  return { ...product, ...packages, unitValue: amountIn(product.unitValue), quantitySold };
}
