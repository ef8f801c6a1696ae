import { endOfDigits, masked, unmasked } from "./mask";
import { TextField } from "./TextField";

interface Props {
  label: string;
  /** The form of the digits, such as "999.999.999-99". */
  pattern: string;
  hint?: string;
  digits: string;
  onDigits(digits: string): void;
  readOnly?: boolean;
  isWrong?: boolean;
}

/** Takes digits and shows them in groups. When the operator corrects a digit, the caret stays there. */
export function MaskedField({ label, pattern, hint, digits, onDigits, readOnly, isWrong }: Props) {
  return (
    <TextField
      label={label}
      inputMode="tel"
      placeholder={hint}
      readOnly={readOnly}
      isWrong={isWrong}
      // A text with letters was not typed here. It is shown as it is, so that the operator sees what to correct.
      value={/[a-z]/i.test(digits) ? digits : masked(unmasked(digits, pattern), pattern)}
      onInput={({ currentTarget: field }) => {
        const typed = unmasked(field.value, pattern);
        const before = unmasked(field.value.slice(0, field.selectionStart ?? undefined), pattern);
        field.value = masked(typed, pattern);
        const caret = endOfDigits(before.length, field.value);
        field.setSelectionRange(caret, caret);
        onDigits(typed);
      }}
    />
  );
}
