/** Connects an input with a text field of a plain object: `<input {...bind(ctrl.user, "username")} />`. */
export function bind<Field extends string>(record: { [field in Field]?: unknown }, field: Field) {
  return {
    value: String(record[field] ?? ""),
    onInput(event: { currentTarget: { value: string } }) {
      record[field] = event.currentTarget.value;
    },
  };
}

/** Does the same for an amount or a percentage: `<QoCampoMoeda {...bindNumber(ctrl, "value")} />`. */
export function bindNumber<Field extends string>(record: { [field in Field]?: number }, field: Field) {
  return {
    model: record[field],
    onModel(number: number) {
      record[field] = number;
    },
  };
}

/** For technical names, such as a login: the keyboards of phones must not correct them. */
export const asTyped = {
  autoComplete: "off",
  autoCorrect: "off",
  autoCapitalize: "none",
  spellcheck: false,
} as const;

/** For passwords. Browsers would keep them, and fill in one person's password for the next. */
export const secret = { type: "password", autoComplete: "new-password" } as const;

/** Gives a field the focus as soon as it appears, and again when nothing covers it any more: `<input ref={focus} />`. */
export function focus(input: HTMLInputElement | null): void {
  if (!input) return;
  input.autofocus = true;
  input.focus();
}

/** Does the same for the first field of a form that takes text. */
export function focusFirst(form: HTMLElement | null): void {
  focus(form?.querySelector<HTMLInputElement>("input:not([readonly])") ?? null);
}

/** Takes the focus from the current field, which also closes the keyboard. */
export function dropFocus(): void {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}
