import { LogOut, type LucideIcon, RefreshCw } from "lucide-preact";
import type { App } from "../app";
import { ButtonFloat } from "./ButtonFloat";

interface Props {
  app: App;
  /** Called when the button is tapped. `answer` resolves when the operator agrees, and rejects when he does not. */
  onResult(answer: Promise<void>): void;
  visible: boolean;
  disabled?: boolean;
  animate?: boolean;
  icon?: LucideIcon;
}

/** Asks whether to start a new sale. When another app has opened this one, asks whether to go back there. */
export function RestartFloatButton({ app, onResult, icon, ...look }: Props) {
  const { externallyLoadedApp: leaves } = app.fields;
  const question = leaves ? "Deseja sair da aplicação?" : "Deseja iniciar nova venda?";
  const ask = async () => {
    if (!(await app.alertService.confirm(question))) throw new Error("Venda mantida");
  };
  return (
    <ButtonFloat
      {...look}
      icon={icon ?? (leaves ? LogOut : RefreshCw)}
      label={leaves ? "Sair" : "Nova venda"}
      onClick={() => onResult(ask())}
    />
  );
}
