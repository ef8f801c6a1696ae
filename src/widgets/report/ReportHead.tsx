import type { App } from "../../app";

/** The operator who has opened the report, and his store. */
export function ReportHead({ app: { configService, userService } }: { app: App }) {
  return (
    <p class="report-head">
      <b>{userService.operatorName()}</b> <span>Loja {configService.config.storeNumber}</span>
    </p>
  );
}
