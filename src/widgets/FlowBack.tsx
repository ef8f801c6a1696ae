import type { App } from "../app";
import { BackButton } from "./BackButton";

interface Props {
  app: App;
  disabled?: boolean;
  /** In place of going back at once. */
  onClick?(): void;
}

/** The way back of a flow, for the bar of each of its screens; not there where nothing led here. */
export function FlowBack({
  app: { utilService },
  disabled,
  onClick = () => void utilService.navigateBack(),
}: Props) {
  if (!utilService.canNavigateBack()) return null;
  return <BackButton disabled={disabled} onClick={onClick} />;
}
