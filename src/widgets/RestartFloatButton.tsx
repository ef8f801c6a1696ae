import { type LucideIcon, RefreshCw } from "lucide-preact";
import type { App } from "../app";
import { ButtonFloat } from "./ButtonFloat";

interface Props {
  app: App;
  /** Called at the tap: the answer completes when the operator agrees, and fails when not. */
  onResult(answer: Promise<void>): void;
  visible: boolean;
  disabled?: boolean;
  animate?: boolean;
  icon?: LucideIcon;
}

/** Asks whether to start a new sale. */
export function RestartFloatButton({ app, onResult, icon = RefreshCw, ...look }: Props) {
  const ask = async () => {
    if (!(await app.alertService.confirm("Deseja iniciar nova venda?"))) throw new Error("Venda mantida");
  };
  return <ButtonFloat {...look} icon={icon} label="Nova venda" onClick={() => onResult(ask())} />;
}
