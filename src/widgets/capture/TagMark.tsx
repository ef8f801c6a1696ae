import { CircleCheck, CircleX } from "lucide-preact";
import { type EpcTagStatus, isSilenced } from "../../capture/epc";

interface Props {
  status: EpcTagStatus | undefined;
  /** The meaning of the two icons, for people who can't see them. */
  good?: string;
  bad?: string;
}

/** Shows whether the sled could change a tag. */
export function TagMark({ status, good = "Alarme desativado", bad = "Alarme ativo" }: Props) {
  return (
    <span class="mark">
      {isSilenced(status) && <CircleCheck class="good" aria-label={good} />}
      {status === "ERROR" && <CircleX class="bad" aria-label={bad} />}
    </span>
  );
}
