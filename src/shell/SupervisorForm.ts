import type { App } from "../app";
import { isPasswordRefused } from "../foundation/failures";
import type { PopupHandle } from "./Popups";

/** What is put to the back office under a supervisor's name. */
export type Question<T> = (username: string, password: string) => Promise<T>;

/** What a supervisor types into a popup or window to allow something. */
export class SupervisorForm {
  username = "";
  password = "";
  /** Somebody has tried to allow it. Until then, whoever closes the popup gives up. */
  isTried = false;

  constructor(readonly app: App) {}

  /**
   * Opens the popup for it, which stays until the question has an answer or the operator gives up; with
   * `once` it goes after the first try.
   */
  open<T>(question: Question<T>, once = false): PopupHandle<T> {
    const popup = this.app.popups.show<T>({
      title: "Para prosseguir, é necessário autorização",
      view: "views/requestauth",
      ctrl: this,
      buttons: [
        { text: "Cancelar", cancel: true },
        { text: "Autorizar", main: true, onTap: () => void authorise() },
      ],
    });
    const authorise = async () => {
      const answer = await this.ask(popup, question);
      if (answer !== undefined || once) popup.close(answer);
    };
    return popup;
  }

  /**
   * Gives nothing when a field is empty or the question fails, and the operator then knows why; nor when
   * `place`, the popup or window, was closed in the meantime.
   */
  async ask<T>(place: PopupHandle<unknown>, question: Question<T>): Promise<T | undefined> {
    const { alertService, busy } = this.app;
    this.isTried = true;
    if (!this.username) await alertService.error("Usuário inválido!");
    else if (!this.password) await alertService.error("Senha inválida!");
    else {
      const closed = place.then(() => undefined);
      const answer = Promise.race([question(this.username, this.password), closed]);
      try {
        return await busy.during("Autorizando. Por favor, aguarde...", answer);
      } catch (failure) {
        // What nobody can read is typed anew, not mended.
        if (isPasswordRefused(failure)) this.password = "";
        await alertService.restError(failure, "Erro ao consultar autorização!");
      }
    }
  }
}
