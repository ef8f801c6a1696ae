import type { App } from "../../app";
import type { PopupHandle } from "../Popups";
import { SupervisorForm } from "../SupervisorForm";

/** The popup in which a supervisor lets in an operator whom the back office refuses alone. */
export class ContingencySignIn {
  private readonly form: SupervisorForm;
  private popup!: PopupHandle<boolean>;

  constructor(
    private readonly app: App,
    private readonly user: { username: string; password: string },
  ) {
    this.form = new SupervisorForm(app);
  }

  /** Whether the operator is signed in at the end. The popup stays through refusals until it is given up. */
  async ask(): Promise<boolean> {
    this.popup = this.app.popups.show({
      title: "Entrar",
      view: "views/requestauth",
      ctrl: this.form,
      buttons: [
        { text: "Cancelar", cancel: true, answer: false },
        { text: "Autorizar", main: true, onTap: () => void this.authorise() },
      ],
    });
    return (await this.popup) ?? false;
  }

  private async authorise(): Promise<void> {
    const { username, password } = this.user;
    const answer = await this.form.ask(this.popup, async (supervisor, supervisorPassword) => {
      await this.app.userService.authorizedLogin(username, password, supervisor, supervisorPassword);
      return true;
    });
    if (answer) this.popup.close(true);
  }
}
