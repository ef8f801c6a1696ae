/** A product tag of this client: 18 characters with fixed places. A product may have several pieces, each with a tag. */
export class VakTag {
  static readonly LENGTH = 18;

  constructor(readonly fullTag: string) {}

  get sku(): string {
    return this.fullTag.slice(6, 14);
  }
  /** The piece that has the tag. */
  get topBottom(): string {
    return this.fullTag.slice(16, 17);
  }
  get uniqueId(): string {
    return this.sku + this.topBottom;
  }
  /** The product's code. When the tag contains no number, it is the tag itself, which no product has. */
  get productCode(): string {
    return /^0*(\d+)/.exec(this.sku)?.[1] ?? this.fullTag;
  }

  isExternal(): boolean {
    return this.topBottom === "0";
  }
  isInternal(): boolean {
    return this.topBottom === "1";
  }
}
