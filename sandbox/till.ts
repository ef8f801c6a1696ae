import type { PaymentKind } from "../src/payment/queue/PaymentQueueEntry";
import type { SalePayment } from "../src/payment/SalePayment";
import { World } from "./world";

export const TICK = 10_000;
export const MINUTE = 60_000;

/** A world whose providers remember all calls, whatever becomes of the app. */
export class Till {
  readonly world: World;
  readonly told: string[] = [];
  /** By call, such as "undo 1": what the provider does instead of accepting it. */
  readonly refusals = new Map<string, () => Promise<unknown>>();

  constructor(platform: "Android" | "browser" = "Android") {
    this.world = new World(platform);
  }

  get queue() {
    return this.world.app.paymentProcessor;
  }
  get cart() {
    return this.world.app.cartService.cart;
  }

  async open(): Promise<void> {
    const { app } = this.world;
    app.paymentProcessor.kinds = {
      EFT: this.kind(0, "SaleTEFPayment", true),
      COVENANT: this.kind(1, "SaleCovenantPayment"),
      GIFTCARD: this.kind(1, "SaleGiftCardPayment"),
    };
    await app.paymentProcessor.initialize();
  }

  signIn(): void {
    this.world.app.userService.currentUser = { username: "operador" };
    this.world.app.cartService.initCart();
  }

  restart(): Promise<void> {
    this.world.restart();
    return this.open();
  }

  private kind(priority: number, recordType: string, unique = false): PaymentKind {
    const { life } = this.world;
    const tell = (what: string) => (nsu: unknown) =>
      life.call(async () => {
        const message = `${what} ${nsu}`;
        await this.refusals.get(message)?.();
        this.told.push(message);
      });
    return {
      recordType,
      unique,
      priority,
      data: ({ paymentAuthorizationNSU: nsu }) => ({ confirm: nsu, undo: nsu }),
      confirm: tell("confirm"),
      undo: tell("undo"),
    };
  }
}

export const payment = (type: string, nsu: string, more: Partial<SalePayment> = {}): SalePayment => ({
  type,
  paymentAuthorizationNSU: nsu,
  paymentValue: 10,
  ...more,
});
export const refuse = () => Promise.reject(new Error("refused"));

export async function openTill(platform?: "Android" | "browser"): Promise<Till> {
  const till = new Till(platform);
  await till.open();
  till.signIn();
  return till;
}
