import type { App } from "../../app";
import { SledSession } from "../../capture/SledSession";
import { EXCHANGE_RFID_TAGS_ACTIVATION } from "../../shell/permissions";
import type { Visit } from "../../shell/Visit";
import type { ExchangeParams } from "./exchange";

/** In milliseconds. The operator sees that all went well before the next screen opens. */
const PAUSE = 1000;

/** A screen on which the sled works on the tags of an exchange. Once all are done, the next screen opens by itself. */
export abstract class TagStep {
  readonly session: SledSession;
  /** The next screen is about to open. */
  isLeaving = false;
  protected authorizations: ExchangeParams["authorizations"];
  private isAsking = false;

  constructor(
    readonly app: App,
    protected readonly visit: Visit,
    protected readonly params: ExchangeParams,
  ) {
    this.session = new SledSession(app, visit);
    this.authorizations = params.authorizations;
  }

  protected abstract get isDone(): boolean;
  protected abstract openNext(): Promise<void>;

  protected goOnWhenDone(): void {
    if (this.isDone && !this.isAsking) this.goOn();
  }

  /** Goes on although some tags are not done, if a supervisor allows it. The sled may finish them meanwhile. */
  protected async goOnWithout(question: string, description: string): Promise<void> {
    this.isAsking = true;
    const login = await this.allow(question, description);
    this.isAsking = false;
    if (!login || this.isDone) return this.goOnWhenDone();
    this.authorizations = { ...this.authorizations, [EXCHANGE_RFID_TAGS_ACTIVATION]: login };
    this.goOn();
  }

  private async allow(question: string, description: string): Promise<string | undefined> {
    const { alertService, userService } = this.app;
    if (!(await this.visit.here(alertService.confirm(question))) || this.isDone) return undefined;
    const request = userService.requestAuthorization(EXCHANGE_RFID_TAGS_ACTIVATION, description);
    return this.visit.here(request.catch(() => undefined));
  }

  private goOn(): void {
    if (this.isLeaving) return;
    this.isLeaving = true;
    this.visit.after(PAUSE, () => void this.leave());
  }

  private async leave(): Promise<void> {
    const { busy } = this.app;
    // Waits for the operator to release the trigger: while it is pressed, the sled can't write on the next screen.
    if (this.session.triggerPressed) {
      this.visit.after(PAUSE, () => void this.leave());
      return;
    }
    await busy.during("Por favor, aguarde...", this.openNext());
    // The next screen did not open.
    this.isLeaving = false;
  }
}
