export interface CardOption {
  id: string;
  label: string;
  value: string;
}

export interface CardField {
  label: string;
  /** Numbers and texts are filled with zeros up to `maxSize`. Codes, which are digits, and passwords stay as typed. */
  kind: "number" | "text" | "code" | "password";
  minSize?: number | undefined;
  maxSize?: number | undefined;
  /** A number that consists of zeros is not accepted. */
  refusesZero?: boolean | undefined;
}

/** A question for the operator, who chooses an option or fills the field. */
export interface CardQuestion {
  heading: string;
  options?: CardOption[];
  field?: CardField;
  /** The text in the field. */
  typed: string;
  answer(answer: CardOption | string): void;
}

/** Reads options such as `(1,"Magnético")#(2,"Digitado")`. An option may have a value after its label. */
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

/** Removes from a typed text what the field doesn't accept. */
export function accepted({ kind, maxSize }: CardField, typed: string): string {
  if (kind === "text") return typed.replace(/\W/g, "");
  return (kind === "password" ? typed : typed.replace(/\D/g, "")).slice(0, maxSize);
}

export function isComplete({ kind, minSize = 1, refusesZero }: CardField, typed: string): boolean {
  if (kind === "number") return refusesZero ? Number(typed) > 0 : typed !== "";
  return typed.length >= (kind === "text" ? 1 : Math.max(1, minSize));
}

/** The typed text in the form that the reader expects. */
export function filled({ kind, maxSize = 0 }: CardField, typed: string): string {
  return kind === "number" || kind === "text" ? typed.padStart(maxSize, "0") : typed;
}
