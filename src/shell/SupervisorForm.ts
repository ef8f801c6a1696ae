import type { App } from "../app";
import { isPasswordRefused } from "../foundation/failures";
import type { PopupHandle } from "./Popups";

/** A request to the back office in the name of a supervisor. */
export type Question<T> = (username: string, password: string) => Promise<T>;

/** The name and password that a supervisor types into a popup or window to allow something. */
export class SupervisorForm {
  username = "";
  password = "";
  /** Whether somebody has tried to allow it. Before that, closing the popup means giving up. */
  isTried = false;

  constructor(readonly app: App) {}

  /**
   * Opens a popup with this form. It stays until the question has an answer or the operator gives up; with `once` it
   * closes after the first try.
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
   * Asks the question with the typed name and password. Returns undefined when a field is empty or the question fails,
   * and tells the operator why. Also returns undefined when `place`, the popup or window, was closed meanwhile.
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
        // The supervisor can't see what he has typed, so he types the password again from the start.
        if (isPasswordRefused(failure)) this.password = "";
        await alertService.restError(failure, "Erro ao consultar autorização!");
      }
    }
  }
}
