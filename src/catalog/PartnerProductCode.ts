/**
 * The code on one of the two labels of a partner product. It has the product's code, "$", the number of the label (1 or
 * 2), and two check digits.
 */
export class PartnerProductCode {
  static readonly SEPARATOR = "$";
  static readonly PARTNER_1 = "1";
  static readonly PARTNER_2 = "2";

  readonly productCode: string = "";
  readonly partnerIndex: string = "";
  readonly checkDigits: string = "";

  /** `barCode` may be any text: `isValid` tells whether it is such a code. */
  constructor(readonly barCode = "") {
    const end = barCode.indexOf(PartnerProductCode.SEPARATOR);
    if (end < 0) return;
    this.productCode = barCode.slice(0, end);
    this.partnerIndex = barCode.slice(end + 1, end + 2);
    this.checkDigits = barCode.slice(end + 2);
  }

  isValid(): boolean {
    const { productCode, partnerIndex, checkDigits } = this;
    return (
      productCode !== "" &&
      checkDigits.length === 2 &&
      [PartnerProductCode.PARTNER_1, PartnerProductCode.PARTNER_2].includes(partnerIndex) &&
      checkDigits === this.calculateCheckDigits(productCode, partnerIndex)
    );
  }

  /** Calculates the two check digits. The result has two digits only if the code has nothing but digits. */
  calculateCheckDigits(productCode: string, partnerIndex: string): string {
    const text = productCode + partnerIndex;
    return checkDigit(text, (place) => 25 - (place % 24)) + checkDigit(text, (place) => 2 + (place % 23));
  }

  getReversePartnerIndex(): string {
    const { PARTNER_1, PARTNER_2 } = PartnerProductCode;
    return this.partnerIndex === PARTNER_2 ? PARTNER_1 : PARTNER_2;
  }

  /** The code on the product's other label. */
  getReversePartnerCode(): string {
    const index = this.getReversePartnerIndex();
    const digits = this.calculateCheckDigits(this.productCode, index);
    return this.productCode + PartnerProductCode.SEPARATOR + index + digits;
  }
}

/**
 * The product's code in a code that was read or typed: without what follows it on the label of a partner product, and without
 * the blanks that come along when somebody pastes it.
 */
export function withoutLabel(code: string): string {
  return (new PartnerProductCode(code).productCode || code).trim();
}

/** Calculates one check digit. `weight` gets the place of each digit, counted from the right, from 0. */
function checkDigit(text: string, weight: (place: number) => number): string {
  const sum = [...text].reduceRight(
    (total, digit, index) => total + Number(digit) * weight(text.length - 1 - index),
    0,
  );
  return String((sum % 11) % 10);
}
