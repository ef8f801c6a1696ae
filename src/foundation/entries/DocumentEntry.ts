import type { App } from "../../app";
import { type DocumentType, isDocumentValid } from "../documents";

interface Form {
  /** Matches a document that is complete. */
  whole: RegExp;
  /** For documents of digits: the form in which they are written. */
  pattern?: string;
  maxLength?: number;
}

const forms: Record<DocumentType, Form> = {
  CPF: { whole: /^\d{11}$/, pattern: "999.999.999-99" },
  CNPJ: { whole: /^\d{14}$/, pattern: "99.999.999/9999-99" },
  PASSPORT: { whole: /^[a-z\d]{5,9}$/i, maxLength: 9 },
  RNE: { whole: /\S/ },
};

/** A person's document while the operator types it. */
export class DocumentEntry {
  /** The document without its mask. */
  text: string;
  private chosen: DocumentType;

  /** Takes an unknown type for a CPF. The back office may send null for data that it doesn't know. */
  constructor(
    private readonly app: App,
    type?: string | null,
    text?: string | null,
  ) {
    this.chosen = type && type in forms ? (type as DocumentType) : "CPF";
    this.text = this.withoutMask(text);
  }

  get type(): DocumentType {
    return this.chosen;
  }
  /** Empties the text, since another type means another document. */
  set type(type: DocumentType) {
    this.chosen = type;
    this.text = "";
  }

  get form(): Form {
    return forms[this.type];
  }

  get state(): "partial" | "valid" | "wrong" {
    if (!this.form.whole.test(this.text)) return "partial";
    return isDocumentValid(this.text, this.type) ? "valid" : "wrong";
  }

  /** Takes the typed text. Warns the operator of an invalid document, and settles when he has read that. */
  async change(text: string): Promise<void> {
    this.text = this.withoutMask(text);
    if (this.state === "wrong") await this.app.alertService.warn(`${this.type} inválido`);
  }

  /** Only a CPF or CNPJ has a mask. In other documents any sign may count. */
  private withoutMask(text: string | null | undefined): string {
    const written = `${text ?? ""}`;
    return this.form.pattern ? written.replace(/\W/g, "") : written;
  }
}
