import type { App } from "../../app";
import type { PopupHandle } from "../Popups";

/** The window in which an operator changes the password before signing in. */
export class PasswordChange {
  changePwdData = empty();
  sending = false;
  private window?: PopupHandle<void>;

  constructor(readonly app: App) {}

  get filled(): boolean {
    const { username, currentPwd, password, newPwdConfirmation } = this.changePwdData;
    return username !== "" && currentPwd !== "" && password.length >= 3 && newPwdConfirmation.length >= 3;
  }

  openPwdChangeModal(): void {
    this.changePwdData = empty();
    this.window = this.app.popups.slideUp("views/pwd-change", this);
  }

  closePwdChangeModal(): void {
    this.window?.close();
  }

  async changePassword(): Promise<void> {
    const { currentPwd, password, newPwdConfirmation } = this.changePwdData;
    const refusal =
      password === currentPwd
        ? "Nova senha é igual à anterior!"
        : password !== newPwdConfirmation
          ? "Nova senha difere da confirmação da senha!"
          : password.length < 8
            ? "Senha deve ter no mínimo 8 caracteres!"
            : undefined;
    if (refusal) await this.app.alertService.error(refusal);
    else await this.doChangePassword();
  }

  private async doChangePassword(): Promise<void> {
    const { app } = this;
    const { username, currentPwd, password } = this.changePwdData;
    this.sending = true;
    try {
      await app.busy.during(
        "Por favor, aguarde...",
        app.userService.changePassword(username, currentPwd, password),
      );
    } catch (failure) {
      await app.alertService.restError(failure, "Erro ao atualizar senha!");
      return;
    } finally {
      this.sending = false;
    }
    await app.alertService.info("Senha atualizada!");
    this.closePwdChangeModal();
  }
}

function empty() {
  return { username: "", currentPwd: "", password: "", newPwdConfirmation: "" };
}
