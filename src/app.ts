import { type BarcodeHandler, DefaultBarcodeHandler } from "./capture/BarcodeHandler";
import { BarcodeService } from "./capture/BarcodeService";
import { EFTService } from "./eft/EFTService";
import { ClosingService } from "./fiscal/ClosingService";
import { FiscalMenuModal } from "./fiscal/FiscalMenuModal";
import { PAFService } from "./fiscal/PAFService";
import { AppFields } from "./foundation/AppFields";
import { AuditService } from "./foundation/AuditService";
import { ConfigService } from "./foundation/ConfigService";
import { ConfigUpdateService } from "./foundation/ConfigUpdateService";
import { ConfigWatchdog } from "./foundation/ConfigWatchdog";
import { DataSourceProviderManager } from "./foundation/DataSourceProviderManager";
import { Events } from "./foundation/Events";
import { HttpService } from "./foundation/HttpService";
import { LogService } from "./foundation/LogService";
import { TelemetryService } from "./foundation/TelemetryService";
import { ExternalLoadingService } from "./order/ExternalLoadingService";
import { PaymentProcessor } from "./payment/PaymentProcessor";
import type { Platform } from "./platform/Platform";
import type { SaleServices } from "./saleServices";
import { AlertService } from "./shell/AlertService";
import { Busy } from "./shell/Busy";
import { IdleWatcher } from "./shell/IdleWatcher";
import { Popups } from "./shell/Popups";
import { RouteGuard } from "./shell/RouteGuard";
import { Screens } from "./shell/Screens";
import { Snackbar } from "./shell/Snackbar";
import { StartUp } from "./shell/StartUp";
import { Toasts } from "./shell/Toasts";
import { UserService } from "./shell/UserService";
import { UtilService } from "./shell/UtilService";

/** The services that join the others when an operator signs in. Before that they are undefined. */
export interface App extends SaleServices {}

/**
 * The registry of all services, and the only place where the parts of the app meet. They find each other here when they
 * need each other.
 */
// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the sign-in lets nobody in before `fetchSaleServices`
export class App {
  constructor(readonly platform: Platform) {}

  async fetchSaleServices(): Promise<void> {
    if (this.productService) return;
    const { saleServices } = await this.platform.code.fetch("sale", () => import("./saleServices"));
    Object.assign(this, saleServices(this));
  }

  // foundation
  readonly fields = new AppFields(this);
  readonly events = new Events();
  readonly configService = new ConfigService(this);
  readonly configUpdateService = new ConfigUpdateService(this);
  readonly configWatchdog = new ConfigWatchdog(this);
  readonly dataSourceManager = new DataSourceProviderManager(this);
  readonly httpService = new HttpService(this);
  readonly logService = new LogService(this);
  readonly auditService = new AuditService(this);
  readonly telemetryService = new TelemetryService(this);

  // capture
  readonly barcodeService = new BarcodeService(this);
  /** Handlers made for a single client, by their name in the settings. */
  readonly barcodeHandlers = new Map<unknown, new (app: App) => BarcodeHandler>();
  customBarcodeHandler: BarcodeHandler = new DefaultBarcodeHandler();

  // sale
  readonly paymentProcessor = new PaymentProcessor(this);
  readonly eftService = new EFTService(this);
  readonly closingService = new ClosingService(this);
  readonly externalLoadingService = new ExternalLoadingService(this);

  // fiscal menu
  readonly fiscalMenuModal = new FiscalMenuModal(this);
  readonly pafService = new PAFService(this);

  // shell
  readonly alertService = new AlertService(this);
  readonly busy = new Busy(this);
  readonly idleWatcher = new IdleWatcher(this);
  readonly popups = new Popups(this);
  readonly routeGuard = new RouteGuard(this);
  readonly screens = new Screens(this);
  readonly startUp = new StartUp(this);
  readonly snackbar = new Snackbar(this);
  readonly toasts = new Toasts(this);
  readonly userService = new UserService(this);
  readonly utilService = new UtilService(this);
}
