import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";
import type { Covenant } from "./CovenantService";
import { identifyMember } from "./identifyMember";

/** Asks for the login of a covenant's member. */
export class covenantidentificationCtrl {
  userLogin = "";
  private readonly covenant: Covenant | undefined;

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    { covenant }: { covenant?: Covenant },
  ) {
    this.covenant = covenant;
  }

  /** A covenant that can pay needs the password, too. */
  get asksPassword(): boolean {
    return this.covenant?.paymentCovenant === true;
  }
  get canConfirm(): boolean {
    return this.userLogin.length >= 4;
  }

  async confirm(): Promise<void> {
    const { app, covenant, userLogin, visit } = this;
    if (!covenant) return app.utilService.navigateToMainScreen();
    covenant.covenantAuth = { userLogin };
    if (this.asksPassword)
      await app.utilService.navigateWithoutHistory("calderine.covenantpassword", { covenant });
    else await identifyMember(app, visit, covenant);
  }
}
