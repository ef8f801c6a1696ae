import { ArrowLeft } from "lucide-preact";

interface Props {
  label?: string;
  disabled?: boolean;
  onClick(): void;
}

/** The arrow back, on the left of a screen's bar. */
export function BackButton({ label = "voltar", disabled, onClick }: Props) {
  return (
    <button type="button" aria-label={label} disabled={disabled} onClick={onClick}>
      <ArrowLeft />
    </button>
  );
}
