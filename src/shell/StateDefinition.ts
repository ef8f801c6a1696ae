import type { App } from "../app";
import type { AppFields } from "../foundation/AppFields";
import type { BaseConfig } from "../foundation/BaseConfig";

/** One row of the screen table. */
export interface StateDefinition {
  name: string;
  /** The layout under `views/`, without extension; the cart chooses its own at every entry. */
  view?: string | ((app: App) => string);
  controller?: string;
  /** The parameters that the screen accepts, with their defaults; anything else is dropped on the way. */
  params?: Record<string, unknown>;
  /** Never shown itself: every move here goes on to this state. */
  redirectTo?: string | ((fields: AppFields, config: BaseConfig) => string);

  disableExternalLoading?: boolean;
  customerEditDisabled?: boolean;
  hideSideMenu?: boolean;
  hideFooterButtons?: boolean;
  hideFooterTotal?: boolean;
  disconnetBluebirdOnExit?: boolean;
}
