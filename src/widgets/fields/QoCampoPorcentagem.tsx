import { keyedPercentage } from "../../foundation/money";

interface Props {
  label: string;
  /** A whole percentage. */
  model: number | null | undefined;
  onModel(percentage: number): void;
  /** More than this becomes this. */
  maxvalue?: number;
  /** The longest text that can be typed. */
  maxlength?: number;
  readyonly?: boolean;
}

/** Keys a whole percentage; the digits always enter before the "%". A comma that is typed shows, and takes no digits. */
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
          // What was typed stays, with its comma, for as long as it says the same.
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
