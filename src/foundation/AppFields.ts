export const APP_NAME = "Nerva Tolmo";
export const APP_NAME_DESC = "Halvix Mobile";
export const APP_TYPE = "QUOR-NERVA-TOLMO";
export const PAF_VERSION = "1.111.0";
export const MOZILLA_PEM_FILE = "mozilla.pem";

/** What every screen and service may read of the running app; start-up and the configuration fill it. */
export class AppFields {
  isOnDevice = false;
  appVersion = "dev";
  /** A number input would drop the leading zeros of passwords. */
  readonly platformNumberInputType = "tel";
  defaultRequestTimeoutInMillis = 60000;
  /** The sale was loaded through the app's link: at its end the app closes. */
  externallyLoadedApp = false;
  batteryAtMinimum?: boolean;
  ipAddress?: string;
  devicePlatform?: string;

  rootFilePath?: string;
  fullRootFilePath?: string;
  fullRootFilePathConfig?: string;
  fullRootFilePathLogs?: string;
  fullRootFilePathDb?: string;
  fullRootFilePathBin?: string;

  /** Names of the screen being left and of the one being entered. */
  previousState?: string;
  currentState?: string;
}
