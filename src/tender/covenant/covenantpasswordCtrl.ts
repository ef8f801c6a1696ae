import type { App } from "../../app";
import type { Visit } from "../../shell/Visit";
import type { Covenant } from "./CovenantService";
import { identifyMember } from "./identifyMember";

/** Asks for the password of a covenant's member. */
export class covenantpasswordCtrl {
  password = "";

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    private readonly params: { covenant: Covenant },
  ) {}

  get canConfirm(): boolean {
    return this.password.length >= 4;
  }

  async confirm(): Promise<void> {
    const { app, params, password, visit } = this;
    this.password = "";
    if (!(await identifyMember(app, visit, params.covenant, password)))
      await app.utilService.navigateWithoutHistory("calderine.covenantidentification", params);
  }
}
