import type { App } from "../app";
import type { CartItem } from "../cart/CartItem";
import type { Visit } from "../shell/Visit";
import type { SaleInfo } from "./SaleInfo";

/** What the screens that add products do each in their own way. */
export interface AddRoadSettings {
  /** The screen from which this one was opened. */
  prevState: string;
  /** The operator goes back there after every add; otherwise only after one that reserved stock. */
  returnsAfterAdd?: boolean;
  /** The unit's IMEI or ICCID, when the product was searched by it. */
  productId?: string | undefined;
  /** Both labels of a partner product were read already. */
  isPartnerItemReady?: boolean | undefined;
}

/** Takes a chosen product into the sale, with every question, check and reservation that lies on the way. */
export class AddRoad {
  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly settings: AddRoadSettings,
  ) {}

  /** Gives the line, or nothing when nothing was added: the operator then knows why. Never fails. */
  async addToCart(product: SaleInfo): Promise<CartItem | undefined> {
    void [this.app, this.visit, this.settings, product];
    throw new Error("not built yet");
  }
}
