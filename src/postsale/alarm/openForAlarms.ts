import type { App } from "../../app";
import { marked } from "../../shell/text";
import type { Transaction, TransactionItem } from "../Transaction";
import { untaggedUnits } from "../unitOf";
import { liveAlarms } from "./liveAlarms";

/** Opens a finished sale to switch off its alarms, if any are still on. */
export async function openForAlarms(app: App, sale: Transaction): Promise<void> {
  const { alertService, logService, utilService } = app;
  const { date, nsu, storeNumber, terminal } = sale.key;
  logService.info(`Transação selecionada: [${storeNumber}, ${terminal}, ${nsu}, ${date}]`);
  const items = sale.availableFiscalItems ?? [];
  if (!items.length) await alertService.warn("Não há item disponível para desativação no cupom consultado.");
  else if (!items.some((item) => isPending(app, item))) {
    const left = await untaggedUnits(app, items);
    await alertService.warn(left ? marked(liveAlarms(left)) : "Não há pendências de desativação de alarme.");
  } else await utilService.navigateForward("calderine.rfid-tag-deactivation", { transaction: sale });
}

function isPending({ configService }: App, { epcTag, epcTagAlarmDisabled }: TransactionItem): boolean {
  const { epc_enable_prefix } = configService.config.business;
  return !epcTag || (!epcTagAlarmDisabled && epcTag.startsWith(epc_enable_prefix ?? ""));
}
