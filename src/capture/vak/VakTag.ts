/** The product tag of this client: 18 characters, told apart by their places. One product may have several pieces. */
export class VakTag {
  static readonly LENGTH = 18;

  constructor(readonly fullTag: string) {}

  get sku(): string {
    return this.fullTag.slice(6, 14);
  }
  /** The piece that carries the tag. */
  get topBottom(): string {
    return this.fullTag.slice(16, 17);
  }
  get uniqueId(): string {
    return this.sku + this.topBottom;
  }
  /** Without a number in it, the tag itself: nobody sells that. */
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
