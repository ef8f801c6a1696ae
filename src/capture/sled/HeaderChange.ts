import type { App } from "../../app";
import type { SledError, SledHeaderChangeResult } from "../../platform/sled";
import type { Visit } from "../../shell/Visit";
import { LONGEST_SILENCE } from "../BluebirdCaptureService";
import { coreOf, type EpcTagStatus, withHeader } from "../epc";

/** Lets the sled change the header of some tags, and reports each tag once. */
export class HeaderChange {
  /** The codes that the sled has to look for. */
  readonly epcs: string[] = [];
  /** Settles when every tag has answered, or when no more answers will come. */
  readonly over: Promise<void>;
  private readonly waiting = new Map<string, { epc: string; answers: number }>();
  private settle = () => {};
  private stopTimer = () => {};

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    tags: string[],
    header: string,
    private readonly onTag: (epc: string, status: EpcTagStatus) => void,
  ) {
    this.over = new Promise((resolve) => {
      this.settle = resolve;
    });
    for (const epc of tags) {
      // The sled was told to change this tag before, so it may have either header. The new one is tried first: a tag
      // that has it already needs no writing, and the sled can be let go.
      const isUnsure = app.bluebirdCaptureService.unsureTags.has(coreOf(epc));
      const asked = new Set(isUnsure ? [withHeader(epc, header), epc] : [epc]);
      this.waiting.set(coreOf(epc), { epc, answers: asked.size });
      this.epcs.push(...asked);
    }
  }

  /** Call this when the sled has begun. */
  start(): void {
    for (const epc of this.epcs) this.app.bluebirdCaptureService.unsureTags.add(coreOf(epc));
    this.waitOn();
  }

  succeeded(result: SledHeaderChangeResult): void {
    this.app.logService.info(`EPC '${result.originalEPC}' teve o cabeçalho alterado.`);
    this.take(result);
  }

  failed({ command, data, errorCode, message }: SledError): void {
    if (command === "sledRemoved") this.end();
    if (!data) return;
    const result: SledHeaderChangeResult = JSON.parse(data);
    this.app.logService.info(
      errorCode === "-32"
        ? `Tempo para obter acesso à tag foi excedido para '${result.originalEPC}'. Nenhuma alteração realizada.`
        : `'${result.originalEPC}' não teve o cabeçalho alterado: ${message} [${errorCode}]`,
    );
    this.take(result);
  }

  /**
   * A tag may be addressed with its old or its new header. When both were tried, it has failed only after both have
   * failed.
   */
  private take({ originalEPC, status }: SledHeaderChangeResult): void {
    const core = coreOf(originalEPC);
    const tag = this.waiting.get(core);
    if (!tag) return;
    tag.answers--;
    if (status !== "ERROR" || !tag.answers) {
      this.waiting.delete(core);
      this.onTag(tag.epc, status);
    }
    this.waitOn();
  }

  private waitOn(): void {
    this.stopTimer();
    if (this.waiting.size) this.stopTimer = this.visit.after(LONGEST_SILENCE, () => this.end());
    else this.settle();
  }

  private end(): void {
    this.waiting.clear();
    this.waitOn();
  }
}
