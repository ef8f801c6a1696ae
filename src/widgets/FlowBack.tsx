import type { App } from "../app";
import { BackButton } from "./BackButton";

interface Props {
  app: App;
  disabled?: boolean;
  /** Runs instead of going back at once. */
  onClick?(): void;
}

/** The arrow back for the screens of a flow. Hidden when there is no screen to go back to. */
export function FlowBack({
  app: { utilService },
  disabled,
  onClick = () => void utilService.navigateBack(),
}: Props) {
  if (!utilService.canNavigateBack()) return null;
  return <BackButton disabled={disabled} onClick={onClick} />;
}
