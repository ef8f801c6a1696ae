import type { App } from "../app";
import { codeOf, isPasswordRefused, messageOf } from "../foundation/failures";
import { within } from "../platform/clock";
import { DeviceConfiguration } from "./login/DeviceConfiguration";
import { PasswordChange } from "./login/PasswordChange";
import { SupervisorForm } from "./SupervisorForm";
import { marked } from "./text";
import type { Visit } from "./Visit";

const INCOMPLETE_CONFIG_MSG =
  "A configuração deste dispositivo está incompleta. Favor realizar uma nova configuração.";
const INCOMPLETE_NSU_MSG = "NSU do terminal inválida. Favor realizar uma nova configuração.";
const INCOMPLETE_AUTH_MSG = "Informe usuário / senha.";
const QUEUE_CLOSED_MSG = "O Processador de Pagamentos não foi inicializado. Tente reiniciar a aplicação!";

/** In milliseconds. A sign-in waits no longer for the start of the app. */
const LONGEST_START = 20_000;
/** In milliseconds. An operator whom a supervisor has let in waits no longer for new settings. */
const LONGEST_FETCH = 5000;

/** In milliseconds. Nobody is kept from his work longer by a message of the company. */
const LONGEST_NOTICE = 3000;

/** The code with which the back office asks for a supervisor's consent to this sign-in. */
const CONTINGENCY = 307;

/** The sign-in: the first screen of every run. Every session returns to it. */
export class LoginCtrl {
  readonly user = { username: "", password: "" };
  readonly configuration: DeviceConfiguration;
  readonly passwordChange: PasswordChange;
  private signingIn = false;
  private triedTooEarly = false;

  constructor(
    readonly app: App,
    private readonly visit: Visit,
  ) {
    this.configuration = new DeviceConfiguration(app, visit);
    this.passwordChange = new PasswordChange(app);
    app.closingService.suspend();
    app.userService.logoutUser();
    // An operator who signs in here doesn't come from another app.
    app.fields.externallyLoadedApp = false;
    app.configService.updateAppSettings();
    this.welcome();
  }

  /**
   * Shows the company's message before the sign-in. The start of the app calls this again once the settings are loaded.
   */
  welcome(): void {
    void this.toastSox("Pré-login", "preLoginMessage");
  }

  /** Whether a sign-in is running, or was tried before the payment queue was ready. */
  get loadingState(): boolean {
    const waitingForQueue = this.triedTooEarly && !this.app.paymentProcessor.isInitialized();
    return this.signingIn || this.passwordChange.sending || waitingForQueue;
  }

  async login(): Promise<void> {
    const { alertService, paymentProcessor, platform, startUp } = this.app;
    if (this.loadingState) return;
    this.signingIn = true;
    try {
      // On a slow device the app may still be starting. The operator just waits a little longer.
      await within(platform.clock, LONGEST_START, startUp.ending);
      if (!paymentProcessor.isInitialized()) {
        this.triedTooEarly = true;
        await alertService.alert(QUEUE_CLOSED_MSG);
        return;
      }
      const obstacle = await this.obstacle();
      if (obstacle) await alertService.warn(obstacle);
      else if (await this.isLetIn()) await this.enter();
    } catch (failure) {
      // The operator can't see what he has typed, so he types the password again from the start.
      if (isPasswordRefused(failure)) this.user.password = "";
      // Opens the fields before the popup closes: only then can he type at once.
      this.signingIn = false;
      await alertService.restError(failure, "Não foi possível se autenticar no servidor!");
    } finally {
      this.signingIn = false;
    }
  }

  /** The first reason why this device can't sell, as a text for the operator. */
  private async obstacle(): Promise<string | undefined> {
    const { configService, dataSourceManager } = this.app;
    if (!configService.isConfigurationLoaded()) return INCOMPLETE_CONFIG_MSG;

    const { host } = configService.config.quorwebservices;
    const known = configService.systemData.currentQuorWebservicesHost;
    if (host !== known) {
      return `O host do Quor WebServices atual '${host}' difere da última configuração '${known}'. Favor realizar uma reconfiguração`;
    }
    if (!(await dataSourceManager.hasNsuStorage())) return INCOMPLETE_NSU_MSG;
    if (!this.user.username || !this.user.password) return INCOMPLETE_AUTH_MSG;
  }

  /** Signs the operator in. If the back office demands it, a supervisor has to agree. */
  private async isLetIn(): Promise<boolean> {
    await this.app.fetchSaleServices();
    const { configUpdateService, platform, userService } = this.app;
    const { username, password } = this.user;
    try {
      await userService.login(username, password);
      return true;
    } catch (failure) {
      if (codeOf(failure) !== CONTINGENCY) throw failure;
    }
    // A refused sign-in brings no settings, and those on the device may be old.
    const end = new AbortController();
    const settings = configUpdateService.loadAppConfigurations(end.signal).catch(() => {});
    const consent = await new SupervisorForm(this.app).open(async (supervisor, supervisorPassword) => {
      await userService.authorizedLogin(username, password, supervisor, supervisorPassword);
      await within(platform.clock, LONGEST_FETCH, settings);
      return true;
    });
    // Settings that came later would change in the middle of a sale, or while the terminal is configured anew.
    end.abort();
    return consent === true;
  }

  /** Begins a sale for the operator who has just signed in, and leaves this screen. */
  private async enter(): Promise<void> {
    const { app, visit } = this;
    // Meanwhile the link of another app has opened its order.
    if (visit.ended) return;
    app.configService.updateAppSettings();
    // Payments that an earlier sale has left open must be undone before the new sale replaces it.
    app.paymentProcessor.undoAbandoned();
    app.heldStock.abandon();
    app.cartService.initCart();
    void app.favoriteService.loadAllOperatorFavorites();
    void this.toastSox("Pós-login", "posLoginMessage");
    void this.trackSignIn();
    if (!(await app.closingService.resume()) && !visit.ended) await app.utilService.navigateToMainScreen();
    app.paymentProcessor.tellUncertain();
    void app.closingService.ending.then(() => {
      void app.heldStock.releaseAbandoned();
      void app.givenBack.tellOpen();
    });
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

  /** Shows the company's message before or after the sign-in, if the settings ask for that. It may come late. */
  private async toastSox(title: string, message: "preLoginMessage" | "posLoginMessage"): Promise<void> {
    const { app } = this;
    if (app.configService.config.business.sox_enabled !== true) return;
    try {
      const call = app.userService.soxToast();
      // Until the payment queue is open, the app still starts, and somebody may be typing.
      if (app.paymentProcessor.isInitialized())
        await app.busy.during("Por favor, aguarde...", within(app.platform.clock, LONGEST_NOTICE, call));
      const answer = await call;
      if (answer?.[message]) app.toasts.info(title, marked(answer[message]));
    } catch (failure) {
      app.logService.error(messageOf(failure, String(failure)));
    }
  }
}
