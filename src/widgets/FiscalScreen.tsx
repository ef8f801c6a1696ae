import type { ComponentChildren } from "preact";
import type { FiscalMenuModal } from "../fiscal/FiscalMenuModal";
import { BackButton } from "./BackButton";
import { focusFirst } from "./bind";
import { Screen } from "./Screen";

interface Props {
  ctrl: FiscalMenuModal;
  heading: string;
  /** Adds a button that makes the file of a report. */
  report?: { canGenerate: boolean; generate(): Promise<void> };
  children: ComponentChildren;
}

/** A screen of the fiscal menu, with the way back to it. */
export function FiscalScreen({ ctrl, heading, report, children }: Props) {
  return (
    <Screen
      title="Menu Fiscal"
      before={<BackButton label="Voltar" onClick={() => ctrl.closeNested()} />}
      footer={
        report && (
          <button type="submit" disabled={!report.canGenerate} onClick={() => report.generate()}>
            Gerar Relatório
          </button>
        )
      }
    >
      <h2>{heading}</h2>
      <div ref={focusFirst}>{children}</div>
    </Screen>
  );
}
