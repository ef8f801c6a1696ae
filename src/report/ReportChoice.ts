import type { App } from "../app";
import type { Digits } from "../foundation/BaseConfig";
import type { Visit } from "../shell/Visit";
import type { Report } from "./reports";

interface ChoiceEntry {
  id: Digits;
  name: string;
  selected?: boolean;
}

interface Source {
  label: string;
  waiting: string;
  load(app: App): Promise<ChoiceEntry[]>;
}

const sources: Record<NonNullable<Report["choice"]>, Source> = {
  terminals: {
    label: "Selecionar Terminais",
    waiting: "Consultando terminais...",
    async load({ configService, deviceService }) {
      const { companyNumber, storeNumber } = configService.config;
      const list = await deviceService.listDevices(companyNumber, storeNumber, "NVT");
      return (list?.terminals ?? []).map(({ deviceNumber }) => ({
        id: deviceNumber,
        name: `${deviceNumber}`,
      }));
    },
  },
  operators: {
    label: "Selecionar Operadores",
    waiting: "Consultando operadores...",
    async load({ userService }) {
      const list = await userService.listUsers();
      return (list?.users ?? [])
        .map(({ id, name }) => ({ id, name: name || `${id}` }))
        .sort((one, other) => one.name.localeCompare(other.name, "pt-BR"));
    },
  },
};

/** Lets the operator limit a report to some of the store's terminals or operators. */
export class ReportChoice {
  isOn = false;
  /** Loaded once, when the operator wants to choose. */
  entries: ChoiceEntry[] = [];
  private readonly source: Source;

  constructor(
    private readonly app: App,
    private readonly visit: Visit,
    kind: NonNullable<Report["choice"]>,
  ) {
    this.source = sources[kind];
  }

  get label(): string {
    return this.source.label;
  }

  /** The chosen terminals or operators; null when the report is not limited. */
  get ids(): Digits[] | null {
    return this.isOn ? this.entries.filter(({ selected }) => selected).map(({ id }) => id) : null;
  }

  async toggle(): Promise<void> {
    const { alertService, busy } = this.app;
    const { load, waiting } = this.source;
    this.isOn = !this.isOn;
    if (!this.isOn || this.entries.length) return;
    try {
      this.entries = await this.visit.here(busy.during(waiting, () => load(this.app)));
      if (!this.entries.length) alertService.error("Nenhuma informação encontrada!");
    } catch (failure) {
      this.isOn = false;
      alertService.restError(failure, "Não foi possível consultar a lista.");
    }
  }
}
