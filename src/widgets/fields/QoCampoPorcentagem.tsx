import { keyedPercentage } from "../../foundation/money";

interface Props {
  label: string;
  /** A whole percentage. */
  model: number | null | undefined;
  onModel(percentage: number): void;
  /** The highest percentage. A higher one becomes this. */
  maxvalue?: number;
  /** The longest text that can be typed. */
  maxlength?: number;
  readyonly?: boolean;
}

/** A field for a whole percentage. The digits always enter before the "%". A typed comma is shown, but takes no digits. */
export function QoCampoPorcentagem({
  label,
  model,
  onModel,
  maxvalue,
  maxlength = 12,
  readyonly = false,
}: Props) {
  return (
    <label>
      {label}
      <input
        class="inputCampoPorcentagem"
        inputMode="tel"
        maxLength={maxlength}
        readOnly={readyonly}
        ref={(field) => {
          // Keeps the typed text, with its comma, as long as its value is the same.
          if (field && (!field.value || keyedPercentage(field.value, maxvalue) !== (model ?? 0)))
            field.value = `${model ?? 0}%`;
        }}
        onInput={({ currentTarget: field }) => {
          const percentage = keyedPercentage(field.value, maxvalue);
          field.value = `${percentage}${/[,.]/.test(field.value) ? "," : ""}%`;
          caretToDigits(field);
          onModel(percentage);
        }}
        onClick={(event) => caretToDigits(event.currentTarget)}
        onKeyUp={(event) => caretToDigits(event.currentTarget)}
      />
    </label>
  );
}

function caretToDigits(field: HTMLInputElement): void {
  const end = field.value.indexOf("%");
  field.setSelectionRange(end, end);
}
