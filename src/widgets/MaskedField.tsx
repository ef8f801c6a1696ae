import { masked, unmasked } from "./mask";

interface Props {
  label: string;
  /** Such as "999.999.999-99". */
  pattern: string;
  digits: string;
  onDigits(digits: string): void;
  readOnly?: boolean;
  isWrong?: boolean;
}

/** Takes digits and shows them in groups; the caret stays where the operator corrects something. */
export function MaskedField({ label, pattern, digits, onDigits, readOnly, isWrong }: Props) {
  return (
    <label>
      {label}
      <input
        inputMode="tel"
        autoComplete="off"
        readOnly={readOnly}
        aria-invalid={isWrong || undefined}
        value={masked(unmasked(digits, pattern), pattern)}
        onInput={({ currentTarget: field }) => {
          const typed = unmasked(field.value, pattern);
          const before = unmasked(field.value.slice(0, field.selectionStart ?? undefined), pattern);
          field.value = masked(typed, pattern);
          const caret = masked(before, pattern).length;
          field.setSelectionRange(caret, caret);
          onDigits(typed);
        }}
      />
    </label>
  );
}
