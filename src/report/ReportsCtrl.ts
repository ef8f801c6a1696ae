import type { App } from "../app";
import { allReports, type Report } from "./reports";

/** The menu of reports: those that the store has and the operator may see. */
export class ReportsCtrl {
  readonly reports: Report[];

  constructor(readonly app: App) {
    const { fields, userService } = app;
    this.reports = allReports.filter(
      ({ name, permission }) =>
        fields.reports?.includes(name) && (!permission || userService.checkPermission(permission)),
    );
  }

  async open({ search }: Report): Promise<void> {
    await this.app.utilService.navigateWithoutHistory(search);
  }
}
