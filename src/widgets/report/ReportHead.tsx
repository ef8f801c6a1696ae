import type { App } from "../../app";

/** Whose report it is: the operator who asks, and his store. */
export function ReportHead({ app: { configService, userService } }: { app: App }) {
  return (
    <p class="report-head">
      <b>{userService.operatorName()}</b> <span>Loja {configService.config.storeNumber}</span>
    </p>
  );
}
