import type { PersonField } from "../../customer/personFields";
import { TextField } from "./TextField";

/** The form that keeps the typed texts. */
interface PersonForm {
  textOf(field: PersonField): string;
  change(field: PersonField, text: string): void;
  isLocked(field: PersonField): boolean;
}

interface Props {
  form: PersonForm;
  fields: PersonField[];
}

/** The fields of a form about a person, one below the other. */
export function PersonFields({ form, fields }: Props) {
  return (
    <>
      {fields.map((field) => (
        <Line key={field.name} form={form} field={field} />
      ))}
    </>
  );
}

function Line({ form, field }: { form: PersonForm; field: PersonField }) {
  const { maxLength, pattern, hint, options, rule, mark = "Obrigatório" } = field;
  const label = rule.test("") ? field.label : `${field.label} - ${mark}`;
  const value = form.textOf(field);
  const readOnly = form.isLocked(field);
  const isWrong = value !== "" && !rule.test(value);
  const change = (text: string) => form.change(field, text);
  if (options)
    return (
      <label>
        {label}
        <select
          value={value}
          disabled={readOnly}
          onChange={({ currentTarget }) => change(currentTarget.value)}
        >
          {Object.entries(options).map(([option, name]) => (
            <option key={option} value={option}>
              {name}
            </option>
          ))}
        </select>
      </label>
    );
  return (
    <TextField
      label={label}
      mask={pattern}
      placeholder={hint}
      maxLength={maxLength}
      readOnly={readOnly}
      isWrong={isWrong}
      value={value}
      onInput={({ currentTarget }) => change(currentTarget.value)}
    />
  );
}
