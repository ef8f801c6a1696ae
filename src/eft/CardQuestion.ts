export interface CardOption {
  id: string;
  label: string;
  value: string;
}

export interface CardField {
  label: string;
  /** Numbers and texts go filled with zeros up to `maxSize`; codes, which are digits, and passwords as typed. */
  kind: "number" | "text" | "code" | "password";
  minSize?: number | undefined;
  maxSize?: number | undefined;
  /** A number made of zeros is no answer. */
  refusesZero?: boolean | undefined;
}

/** What the operator is to choose or to type. */
export interface CardQuestion {
  heading: string;
  options?: CardOption[];
  field?: CardField;
  /** What stands in the field. */
  typed: string;
  answer(answer: CardOption | string): void;
}

/** `(1,"Magnético")#(2,"Digitado")`, with a value of its own behind the label or without. */
export function parseOptions(text: string): CardOption[] {
  return text
    .replace(/[()]/g, "")
    .split("#")
    .map((option) => {
      const fields = option.split(",");
      const [id = "", unquoted = ""] = fields.map((field) => field.trim());
      // Within quotes a comma belongs to the text.
      const [, label = unquoted] = /^[^,]*,\s*"([^"]*)"/.exec(option) ?? [];
      return { id, label: label.replace(/"/g, ""), value: fields[fields.length - 1] ?? "" };
    });
}

/** What the field takes of it. */
export function accepted({ kind, maxSize }: CardField, typed: string): string {
  if (kind === "text") return typed.replace(/\W/g, "");
  return (kind === "password" ? typed : typed.replace(/\D/g, "")).slice(0, maxSize);
}

export function isComplete({ kind, minSize = 1, refusesZero }: CardField, typed: string): boolean {
  if (kind === "number") return refusesZero ? Number(typed) > 0 : typed !== "";
  return typed.length >= (kind === "text" ? 1 : Math.max(1, minSize));
}

/** As the reader wants it. */
export function filled({ kind, maxSize = 0 }: CardField, typed: string): string {
  return kind === "number" || kind === "text" ? typed.padStart(maxSize, "0") : typed;
}
