import type { App } from "../app";
import type { PrintableAnswer } from "../fiscal/receipts";
import type { BaseConfig } from "../foundation/BaseConfig";
import { isoDay } from "../foundation/days";
import { isRefusal, mayHaveHappened, messageOf } from "../foundation/failures";
import { localTime } from "../foundation/json";
import { StoredRecord } from "../foundation/StoredRecord";
import type { CurrentUser } from "../shell/UserService";

/** The fields that tell an entry from all others, and its amount in reais. */
interface CashFloat extends Pick<BaseConfig, "companyNumber" | "storeNumber" | "terminalNumber"> {
  nsu: number;
  date: string;
  operatorCode: string | undefined;
  amount: number;
}

const ADVICE =
  "O suprimento pode ter sido registrado. Repita-o neste terminal: ele não será contado duas vezes.";

/**
 * Enters cash that is put into the drawers. An entry without an answer keeps its number until its operator enters the
 * same amount again, whatever is sold meanwhile, because the back office recognises the repetition by the number. It is
 * stored on the device before it is sent, so that a restart doesn't make two entries of it.
 */
export class CashFloats {
  private readonly store: StoredRecord<CashFloat[]>;
  /** The stored entries that nobody has answered. Undefined until they are loaded. */
  private unanswered: CashFloat[] | undefined;

  constructor(private readonly app: App) {
    this.store = new StoredRecord(app, "cashFloats", Array.isArray);
  }

  async enter(amount: number, authoriser: CurrentUser): Promise<PrintableAnswer> {
    const { configService, platform, userService } = this.app;
    const operatorCode = userService.operatorCode();
    const date = localTime(platform.clock.now());
    this.unanswered ??= (await this.store.load().catch(() => undefined)) ?? [];
    // The next day has floats of its own.
    const ofToday = this.unanswered.filter((each) => isoDay(each.date) === isoDay(date));
    const last = ofToday.find((each) => each.operatorCode === operatorCode && each.amount === amount);
    const { companyNumber, storeNumber, terminalNumber } = configService.config;
    const { nsuControll } = configService;
    const own = last ?? {
      companyNumber,
      storeNumber,
      terminalNumber,
      // An unanswered entry may have the current number.
      nsu: ofToday.length ? nsuControll.incrementNSU() : nsuControll.currentNSU(),
      amount,
      date,
      operatorCode,
    };
    await this.keep(last ? ofToday : [...ofToday, own]);
    return this.send(own, authoriser, last !== undefined);
  }

  /** Sends a stored entry, and forgets it once the back office has it or surely doesn't. */
  private async send(own: CashFloat, authoriser: CurrentUser, isRepeated: boolean): Promise<PrintableAnswer> {
    const { fields, httpService, userService } = this.app;
    // Another operator may enter money before the answer comes.
    const forget = () => void this.keep(this.unanswered?.filter((each) => each !== own) ?? []);
    const entry = {
      operatorName: userService.operatorName(),
      authorizerCode: authoriser.id || authoriser.username,
      authorizerName: authoriser.name,
      ...own,
      appInfo: fields.appInfo,
    };
    const options = { needs: [], once: true };
    try {
      const answer = await httpService.post<PrintableAnswer>(
        "/v1/financial/cash/float-entry",
        entry,
        options,
      );
      forget();
      // An empty answer means that there is no receipt.
      return answer || {};
    } catch (failure) {
      // When the back office refuses a repetition, it doesn't have the entry.
      const isOver = isRepeated ? isRefusal(failure) : !mayHaveHappened(failure);
      if (!isOver) throw new Error(`${messageOf(failure, "")} ${ADVICE}`.trim(), { cause: failure });
      forget();
      throw failure;
    }
  }

  /** Never fails: the device writes again what it couldn't store, and the running app knows it all the same. */
  private async keep(entries: CashFloat[]): Promise<void> {
    this.unanswered = entries;
    await this.store.save(() => entries).catch(() => {});
  }
}
