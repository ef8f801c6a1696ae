import { AppFields } from "./foundation/AppFields";
import { ConfigService } from "./foundation/ConfigService";
import { ConfigUpdateService } from "./foundation/ConfigUpdateService";
import { DataSourceProviderManager } from "./foundation/DataSourceProviderManager";
import { Events } from "./foundation/Events";
import { HttpService } from "./foundation/HttpService";
import { LogService } from "./foundation/LogService";
import type { Platform } from "./platform/Platform";
import { AlertService } from "./shell/AlertService";
import { Busy } from "./shell/Busy";
import { Screens } from "./shell/Screens";
import { UserService } from "./shell/UserService";
import { UtilService } from "./shell/UtilService";

/** The registry: the only place where the parts of the app meet. They find each other here at call time. */
export class App {
  constructor(readonly platform: Platform) {}

  // foundation
  readonly fields = new AppFields();
  readonly events = new Events();
  readonly configService = new ConfigService(this);
  readonly configUpdateService = new ConfigUpdateService(this);
  readonly dataSourceManager = new DataSourceProviderManager(this);
  readonly httpService = new HttpService(this);
  readonly logService = new LogService(this);

  // shell
  readonly alertService = new AlertService(this);
  readonly busy = new Busy();
  readonly screens = new Screens(this);
  readonly userService = new UserService(this);
  readonly utilService = new UtilService(this);
}
