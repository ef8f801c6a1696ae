import type { App } from "../../app";

/**
 * What is asked of services that the app does not have yet. Until one joins `App`, nothing that needs it is shown;
 * its line here goes then.
 */
export interface ServicesToCome {
  fiscalMenuModal?: { open(): Promise<void> };
}

export function servicesToCome(app: App): ServicesToCome & Pick<App, "cartService"> {
  return app;
}
