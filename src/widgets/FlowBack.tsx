import { ArrowLeft } from "lucide-preact";
import type { App } from "../app";

/** The way back of a flow, for the bar of each of its screens; not there where nothing led here. */
export function FlowBack({ app: { utilService } }: { app: App }) {
  if (!utilService.canNavigateBack()) return null;
  return (
    <button type="button" aria-label="voltar" onClick={() => utilService.navigateBack()}>
      <ArrowLeft />
    </button>
  );
}
