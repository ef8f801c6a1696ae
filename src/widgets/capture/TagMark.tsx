import { CircleCheck, CircleX } from "lucide-preact";
import { type EpcTagStatus, isSilenced } from "../../capture/epc";
import "../../themes/rfid.css";

interface Props {
  status: EpcTagStatus | undefined;
  /** What each picture tells. */
  good?: string;
  bad?: string;
}

/** How it went with a tag that the sled was to rewrite. */
export function TagMark({ status, good = "Alarme desativado", bad = "Alarme ativo" }: Props) {
  return (
    <span class="mark">
      {isSilenced(status) && <CircleCheck class="good" aria-label={good} />}
      {status === "ERROR" && <CircleX class="bad" aria-label={bad} />}
    </span>
  );
}
