import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";

/** The operator's way out of a flow: he is asked whether he wants to leave, and heard at its next step. */
export class WayOut {
  private answer: Promise<boolean> | undefined;
  private endPause = () => {};

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly question: string,
  ) {}

  /** He is being asked, or wants to leave. */
  get isOpen(): boolean {
    return this.answer !== undefined;
  }

  async ask(): Promise<void> {
    if (this.isOpen) return;
    this.answer = this.app.alertService.confirm(this.question);
    if (await this.answer) this.endPause();
    else this.answer = undefined;
  }

  /** To be called between two steps: waits for his answer, and fails when he wants to leave. */
  async check(): Promise<void> {
    if (this.answer && (await this.visit.here(this.answer))) throw new Error("Operação Cancelada");
  }

  /** The same after so many milliseconds, or as soon as he wants to leave. */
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

  /** Waits for his answer, where it changes nothing any more. */
  async close(): Promise<void> {
    await this.check().catch(() => {});
  }

  /**
   * To the payment menu, once this is over. The sale gives its payments back, which the question has told who wants to
   * leave, and has a new number for the next try.
   */
  async leave(takenBack: Promise<unknown>): Promise<void> {
    const { busy, cartService, paymentService, utilService } = this.app;
    await this.visit.here(busy.during("Por favor, aguarde...", takenBack));
    await this.visit.here(paymentService.cancel(!this.isOpen));
    cartService.reloadNSU();
    await utilService.navigateWithoutHistory("calderine.paymentmethods");
  }
}
