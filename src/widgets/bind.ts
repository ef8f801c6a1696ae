/** Ties an input to a text of a plain object: `<input {...bind(ctrl.user, "username")} />`. */
export function bind<Field extends string>(record: { [field in Field]: unknown }, field: Field) {
  return {
    value: String(record[field] ?? ""),
    onInput(event: { currentTarget: { value: string } }) {
      record[field] = event.currentTarget.value;
    },
  };
}

/** The same for a field that takes digits only: `<MaskedField {...bindDigits(ctrl, "phone")} />`. */
export function bindDigits<Field extends string>(record: { [field in Field]: string }, field: Field) {
  return {
    digits: record[field],
    onDigits(digits: string) {
      record[field] = digits;
    },
  };
}

/** For a name by which a machine knows somebody: keyboards of phones would mend it. */
export const asTyped = {
  autoComplete: "off",
  autoCorrect: "off",
  autoCapitalize: "none",
  spellcheck: false,
} as const;

/** Puts the operator into a field as soon as it appears, or whatever lies over it goes: `<input ref={focus} />`. */
export function focus(input: HTMLInputElement | null): void {
  if (!input) return;
  input.autofocus = true;
  input.focus();
}

/** The same for a form, and the first field in it that takes text. */
export function focusFirst(form: HTMLElement | null): void {
  focus(form?.querySelector<HTMLInputElement>("input:not([readonly])") ?? null);
}

/** Takes the operator out of the field that he is in, and the keyboard away. */
export function dropFocus(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}
