import type { App } from "../app";
import { codeOf, messageOf } from "../foundation/failures";
import { DeviceConfiguration } from "./login/DeviceConfiguration";
import { PasswordChange } from "./login/PasswordChange";
import { SupervisorForm } from "./SupervisorForm";
import type { Visit } from "./Visit";

const INCOMPLETE_CONFIG_MSG =
  "A configuração deste dispositivo está incompleta. Favor realizar uma nova configuração.";
const INCOMPLETE_NSU_MSG = "NSU do terminal inválida. Favor realizar uma nova configuração.";
const INCOMPLETE_AUTH_MSG = "Informe usuário / senha.";
const QUEUE_CLOSED_MSG = "O Processador de Pagamentos não foi inicializado. Tente reiniciar a aplicação!";

/** The back office lets this operator in only with a supervisor's consent. */
const CONTINGENCY = 307;

/** The sign-in: the first screen of every run, and the one to which every session returns. */
export class LoginCtrl {
  readonly user = { username: "", password: "" };
  readonly configuration: DeviceConfiguration;
  readonly passwordChange: PasswordChange;
  private signingIn = false;
  private triedTooEarly = false;

  constructor(
    readonly app: App,
    readonly visit: Visit,
  ) {
    this.configuration = new DeviceConfiguration(app, visit);
    this.passwordChange = new PasswordChange(app);
    app.userService.logoutUser();
    app.configService.updateAppSettings();
    void this.toastSox("Pré-login", "preLoginMessage");
  }

  /** A sign-in runs, or one was tried before the payments of the last run could be looked after. */
  get loadingState(): boolean {
    const waitingForQueue = this.triedTooEarly && !this.app.paymentProcessor.isInitialized();
    return this.signingIn || this.passwordChange.sending || waitingForQueue;
  }

  get canReachBackOffice(): boolean {
    const { host, port } = this.app.configService.config.quorwebservices;
    return host !== "" && Number(port) > 0;
  }

  async login(): Promise<void> {
    if (this.loadingState) return;
    if (!this.app.paymentProcessor.isInitialized()) {
      this.triedTooEarly = true;
      await this.app.alertService.alert(QUEUE_CLOSED_MSG);
      return;
    }
    this.signingIn = true;
    try {
      const obstacle = await this.obstacle();
      if (obstacle) await this.app.alertService.warn(obstacle);
      else await this.signIn();
    } finally {
      this.signingIn = false;
    }
  }

  /** Opens the sale for the operator who has just been let in, and leaves this screen. */
  private async enter(): Promise<void> {
    const { app, visit } = this;
    app.configService.updateAppSettings();
    // Nobody sells now: what an earlier sale left open must be undone before its number is forgotten.
    await app.paymentProcessor.undoAbandoned();
    app.cartService.initCart();
    void app.favoriteService.loadAllOperatorFavorites();
    void this.toastSox("Pós-login", "posLoginMessage");
    await this.trackSignIn();
    if (!visit.ended) await app.utilService.navigateToMainScreen();
  }

  /** The first thing that keeps this device from selling, in words for the operator. */
  private async obstacle(): Promise<string | undefined> {
    const { configService, dataSourceManager } = this.app;
    if (!configService.isConfigurationLoaded()) return INCOMPLETE_CONFIG_MSG;

    const { host } = configService.config.quorwebservices;
    const known = configService.systemData.currentQuorWebservicesHost;
    if (host !== known) {
      return `O host do Quor WebServices atual '${host}' difere da última configuração '${known}'. Favor realizar uma reconfiguração`;
    }
    const hasNsu = await dataSourceManager.checkNsuStorage().then(
      () => true,
      () => false,
    );
    if (!hasNsu) return INCOMPLETE_NSU_MSG;
    if (!this.user.username || !this.user.password) return INCOMPLETE_AUTH_MSG;
  }

  private async signIn(): Promise<void> {
    const { app, user } = this;
    try {
      await app.userService.login(user.username, user.password);
      await this.enter();
    } catch (failure) {
      if (codeOf(failure) === CONTINGENCY) await this.signInByContingency();
      else await app.alertService.restError(failure, "Não foi possível se autenticar no servidor!");
    }
  }

  private async signInByContingency(): Promise<void> {
    const { app, user } = this;
    const letIn = await new SupervisorForm(app).open(async (supervisor, password) => {
      await app.userService.authorizedLogin(user.username, user.password, supervisor, password);
      return true;
    });
    if (letIn) await this.enter();
  }

  private async trackSignIn(): Promise<void> {
    const { configService, logService, telemetryService } = this.app;
    const { storeNumber, terminalNumber } = configService.config;
    const metric = {
      storeId: storeNumber,
      componentId: terminalNumber,
      componentType: "NERVA_TOLMO",
      metricName: "login_usuario",
    };
    try {
      logService.info("RESULTADO", await telemetryService.trackMetric(metric));
    } catch (failure) {
      logService.error(messageOf(failure, String(failure)));
    }
  }

  /** What the company has to say before and after a sign-in, where it asks for that. */
  private async toastSox(title: string, message: "preLoginMessage" | "posLoginMessage"): Promise<void> {
    const { app } = this;
    if (!app.configService.config.business.sox_enabled) return;
    try {
      const answer = await app.busy.during("Por favor, aguarde...", app.userService.soxToast());
      app.toasts.info(title, answer[message]);
    } catch (failure) {
      app.logService.error(messageOf(failure, String(failure)));
    }
  }
}
