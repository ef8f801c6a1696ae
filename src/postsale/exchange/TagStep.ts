import type { App } from "../../app";
import { SledSession } from "../../capture/SledSession";
import { EXCHANGE_RFID_TAGS_ACTIVATION } from "../../shell/permissions";
import type { Visit } from "../../shell/Visit";
import type { ExchangeParams } from "./exchange";

/** The operator sees that all went well. */
const PAUSE = 1000;

/** Something that the sled does with the tags of an exchange. Once it is done the next screen opens by itself. */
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

  /** With tags as they are, if somebody allows it. The sled may do the rest meanwhile. */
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
    // While its trigger is pressed the sled would write nothing on the next screen.
    if (this.session.triggerPressed) {
      this.visit.after(PAUSE, () => void this.leave());
      return;
    }
    await busy.during("Por favor, aguarde...", this.openNext());
    // Still here: it did not open.
    this.isLeaving = false;
  }
}
