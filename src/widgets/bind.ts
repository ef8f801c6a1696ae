/** Ties an input to a text of a plain object: `<input {...bind(ctrl.user, "username")} />`. */
export function bind<Field extends string>(record: { [field in Field]: unknown }, field: Field) {
  return {
    value: String(record[field] ?? ""),
    onInput(event: { currentTarget: { value: string } }) {
      record[field] = event.currentTarget.value;
    },
  };
}
