import { type BarcodeHandler, DefaultBarcodeHandler } from "./capture/BarcodeHandler";
import { BarcodeService } from "./capture/BarcodeService";
import { CartService } from "./cart/CartService";
import { FavoriteService } from "./catalog/FavoriteService";
import { MediaService } from "./catalog/MediaService";
import { ProductService } from "./catalog/ProductService";
import { DiscountService } from "./discount/DiscountService";
import { EFTService } from "./eft/EFTService";
import { NFCeService } from "./fiscal/NFCeService";
import { AppFields } from "./foundation/AppFields";
import { AuditService } from "./foundation/AuditService";
import { ConfigService } from "./foundation/ConfigService";
import { ConfigUpdateService } from "./foundation/ConfigUpdateService";
import { ConfigWatchdog } from "./foundation/ConfigWatchdog";
import { DataSourceProviderManager } from "./foundation/DataSourceProviderManager";
import { DeviceService } from "./foundation/DeviceService";
import { Events } from "./foundation/Events";
import { HttpService } from "./foundation/HttpService";
import { LogService } from "./foundation/LogService";
import { MailService } from "./foundation/MailService";
import { MessagingService } from "./foundation/MessagingService";
import { SmsService } from "./foundation/SmsService";
import { TelemetryService } from "./foundation/TelemetryService";
import { FreightService } from "./order/FreightService";
import { PaymentProcessor } from "./payment/PaymentProcessor";
import type { Platform } from "./platform/Platform";
import { ServiceSaleService } from "./servicesale/ServiceSaleService";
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

/** The registry: the only place where the parts of the app meet. They find each other here at call time. */
export class App {
  constructor(readonly platform: Platform) {}

  // foundation
  readonly fields = new AppFields(this);
  readonly events = new Events();
  readonly configService = new ConfigService(this);
  readonly configUpdateService = new ConfigUpdateService(this);
  readonly configWatchdog = new ConfigWatchdog(this);
  readonly dataSourceManager = new DataSourceProviderManager(this);
  readonly deviceService = new DeviceService(this);
  readonly httpService = new HttpService(this);
  readonly logService = new LogService(this);
  readonly mailService = new MailService(this);
  readonly messagingService = new MessagingService(this);
  readonly smsService = new SmsService(this);
  readonly auditService = new AuditService(this);
  readonly telemetryService = new TelemetryService(this);

  // capture
  readonly barcodeService = new BarcodeService(this);
  customBarcodeHandler: BarcodeHandler = new DefaultBarcodeHandler();

  // catalog
  readonly favoriteService = new FavoriteService(this);
  readonly mediaService = new MediaService(this);
  readonly productService = new ProductService(this);

  // sale
  readonly cartService = new CartService(this);
  readonly discountService = new DiscountService(this);
  readonly freightService = new FreightService(this);
  readonly serviceSaleService = new ServiceSaleService(this);
  readonly nfceService = new NFCeService(this);
  readonly paymentProcessor = new PaymentProcessor(this);
  readonly eftService = new EFTService(this);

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
