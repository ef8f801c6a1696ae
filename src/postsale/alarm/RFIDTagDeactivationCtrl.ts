import type { App } from "../../app";
import { type EpcTagStatus, isAlarmOff, isSilenced, isTagOf } from "../../capture/epc";
import { SledPower } from "../../capture/SledPower";
import { SledSession } from "../../capture/SledSession";
import { tellUnwritten } from "../../capture/tellUnwritten";
import { whyNoTags } from "../../capture/withoutSled";
import { cloneDeep } from "../../foundation/values";
import type { SledError, SledReading } from "../../platform/sled";
import { marked } from "../../shell/text";
import type { Visit } from "../../shell/Visit";
import { haveTag, linkageOf } from "../linkageOf";
import type { Transaction, TransactionItem } from "../Transaction";
import { untaggedUnits } from "../unitOf";
import { liveAlarms } from "./liveAlarms";

/** Switches off alarms that are still on after the sale. Goods without a tag get theirs first. */
export class RFIDTagDeactivationCtrl {
  readonly session: SledSession;
  readonly transaction: Transaction;
  /** The state of each tag, by its EPC. */
  readonly deactivationMap = new Map<string, EpcTagStatus>();
  isFinishing = false;
  /** Whether the sale's number, day, store and terminal are shown. */
  reportShown = false;
  private readonly readingPower: SledPower;
  private readonly writingPower: SledPower;
  /** Tags that were read, but don't belong to this sale. */
  private readonly unkownEPCList = new Set<string>();

  constructor(
    readonly app: App,
    private readonly visit: Visit,
    { transaction }: { transaction: Transaction },
  ) {
    // Works on a copy. Changes that the back office has not heard of stay here, and the sale may be opened again.
    this.transaction = cloneDeep(transaction);
    this.session = new SledSession(app, visit);
    this.readingPower = new SledPower(app, visit, "rfid_reading_power");
    this.writingPower = new SledPower(app, visit, "rfid_writing_power");
    for (const { epcTag, epcTagAlarmDisabled } of this.items)
      if (epcTag)
        this.deactivationMap.set(
          epcTag,
          epcTagAlarmDisabled || isAlarmOff(app, epcTag) ? "ALREADY_DISABLED" : "",
        );
    if (this.missingEPC) void this.starMissingEPCCapture();
    else if (this.items.some((item) => !item.epcTagAlarmDisabled)) void this.startWriting();
  }

  get items(): TransactionItem[] {
    return this.transaction.availableFiscalItems ?? [];
  }
  get missingEPC(): boolean {
    return this.items.some(({ epcTag }) => !epcTag);
  }
  get allDone(): boolean {
    return [...this.deactivationMap.values()].every(isSilenced);
  }
  get power(): SledPower {
    return this.session.writing ? this.writingPower : this.readingPower;
  }

  changeReportVisibility(): void {
    this.reportShown = !this.reportShown;
  }
  shutdownReport(): void {
    this.reportShown = false;
  }

  /** Reads tags. Each belongs to the first product of its kind that has none yet. */
  async starMissingEPCCapture(): Promise<void> {
    this.shutdownReport();
    try {
      await this.session.read("SLED_RFID", (reading) => this.link(reading));
    } catch (failure) {
      await this.app.alertService.confirm(whyNoTags(failure as SledError));
    }
  }

  /** Switches the alarms off. Once all are off, tells the back office. */
  async startWriting(): Promise<void> {
    const { deactivationMap, session } = this;
    const { configService, logService } = this.app;
    const header = configService.config.business.epc_disable_prefix ?? "";
    this.shutdownReport();
    const epcs = [...deactivationMap].filter(([, status]) => !isSilenced(status)).map(([epc]) => epc);
    for (const epc of epcs) deactivationMap.set(epc, "");
    logService.info(`Cabeçalho configurado para desativação: '${header}'`);
    try {
      await session.rewrite(epcs, header, (epc, status) => deactivationMap.set(epc, status));
    } catch (failure) {
      tellUnwritten(this.app, failure as SledError);
    }
    if (this.allDone) await this.finish();
  }

  private async link(reading: SledReading): Promise<void> {
    const { alertService, logService } = this.app;
    const { raw } = reading;
    logService.info(`Leitura SLED: ${raw}`);
    // The alarm may have been switched off since the sale, which changes the tag's header.
    if (haveTag(this.items, raw)) return;
    // Returned goods belong to the store again: their tags are not for this sale.
    const isBack = haveTag(this.transaction.returnedFiscalItems, raw);
    const item = this.items.find((each) => !isBack && !each.epcTag && isTagOf(reading, each));
    if (!item) {
      this.unkownEPCList.add(raw);
      return;
    }
    item.epcTag = raw;
    this.deactivationMap.set(raw, isAlarmOff(this.app, raw) ? "OK" : "");
    if (this.missingEPC) return;
    void this.session.close();
    if (!this.unkownEPCList.size) return;
    this.unkownEPCList.clear();
    await alertService.warn(
      "Existem produtos não registrados no cupom. Estes produtos não serão desativados!",
    );
  }

  private async finish(): Promise<void> {
    const { alertService, cartService, utilService } = this.app;
    this.isFinishing = true;
    const isReported = await this.report();
    if (isReported) {
      const left = await this.visit.here(untaggedUnits(this.app, this.items));
      await this.visit.here(
        left
          ? alertService.warn(marked(liveAlarms(left)))
          : alertService.info("Desativação de alarme executada com sucesso."),
      );
      cartService.initCart();
      await utilService.navigateToMainScreen();
    }
    this.isFinishing = false;
  }

  /** Tells the back office which alarms were switched off here. False when the operator gives up. */
  private async report(): Promise<boolean> {
    const { alertService, busy, cartService, logService, rfidTransactionService } = this.app;
    const silenced = this.items.filter(({ epcTag }) => this.deactivationMap.get(epcTag ?? "") === "OK");
    for (const item of silenced) {
      item.epcTagAlarmDisabled = true;
      delete item.onlineInventoryIntegration;
    }
    while (silenced.length) {
      const { nsu } = cartService.cart;
      const request = linkageOf(this.app, this.transaction, silenced, { nsu, operation: "EPC_DEACTIVATION" });
      try {
        await this.visit.here(
          busy.during("Por favor, aguarde...", rfidTransactionService.itemLinkage(request)),
        );
        break;
      } catch (failure) {
        logService.error(failure);
      }
      const question = "Falha ao integrar dados de desativação, deseja tentar novamente?";
      if (await this.visit.here(alertService.confirm(question))) continue;
      logService.warn("O operador desistiu da desativação...");
      return false;
    }
    return true;
  }
}
