import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";

/**
 * Lets the operator leave a flow of several steps. It asks him whether he wants to leave, and ends the flow at its next
 * step.
 */
export class WayOut {
  private answer: Promise<boolean> | undefined;
  private endPause = () => {};

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly question: string,
  ) {}

  /** The operator is being asked, or wants to leave. */
  get isOpen(): boolean {
    return this.answer !== undefined;
  }

  async ask(): Promise<void> {
    if (this.isOpen) return;
    this.answer = this.app.alertService.confirm(this.question);
    if (await this.answer) this.endPause();
    else this.answer = undefined;
  }

  /** Call this between two steps. It waits for the operator's answer, and fails when he wants to leave. */
  async check(): Promise<void> {
    if (this.answer && (await this.visit.here(this.answer))) throw new Error("Operação Cancelada");
  }

  /** Waits so many milliseconds, or until the operator wants to leave. Then does the same as `check`. */
  async pause(ms: number): Promise<void> {
    const { visit } = this;
    await visit.here(
      new Promise<void>((goOn) => {
        this.endPause = goOn;
        visit.after(ms, goOn);
      }),
    );
    await this.check();
  }

  /** Waits for the operator's answer when it makes no difference any more. */
  async close(): Promise<void> {
    await this.check().catch(() => {});
  }

  /**
   * Waits for `takenBack`, undoes the sale's payments and opens the menu of payments. If the operator wanted to leave,
   * the question has already told him about the payments. The sale gets a new number for the next try.
   */
  async leave(takenBack: Promise<unknown>): Promise<void> {
    const { busy, cartService, paymentService, utilService } = this.app;
    await this.visit.here(busy.during("Por favor, aguarde...", takenBack));
    await this.visit.here(paymentService.cancel(!this.isOpen));
    cartService.reloadNSU();
    await utilService.navigateWithoutHistory("calderine.paymentmethods");
  }
}
