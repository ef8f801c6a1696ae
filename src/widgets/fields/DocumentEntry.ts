import type { App } from "../../app";
import { type DocumentType, isDocumentValid } from "../../foundation/documents";

interface Form {
  /** Of a document that is typed to its end. */
  whole: RegExp;
  /** For digits: how they are written. */
  pattern?: string;
  maxLength?: number;
}

const forms: Record<DocumentType, Form> = {
  CPF: { whole: /^\d{11}$/, pattern: "999.999.999-99" },
  CNPJ: { whole: /^\d{14}$/, pattern: "99.999.999/9999-99" },
  PASSPORT: { whole: /^[a-z\d]{5,9}$/i, maxLength: 9 },
  RNE: { whole: /\S/ },
};

/** Somebody's document while it is typed. */
export class DocumentEntry {
  /** Without its mask. */
  text: string;
  private chosen: DocumentType;

  /** Of a type that nobody knows it is taken for a CPF. What is not known of somebody may be null. */
  constructor(
    private readonly app: App,
    type?: string | null,
    text?: string | null,
  ) {
    this.text = text ?? "";
    this.chosen = type && type in forms ? (type as DocumentType) : "CPF";
  }

  get type(): DocumentType {
    return this.chosen;
  }
  /** Another type is another document: the text goes. */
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

  /** Tells the operator of a document that can't be right; settles when he has read it. */
  async change(text: string): Promise<void> {
    this.text = text;
    if (this.state === "wrong") await this.app.alertService.warn(`${this.type} inválido`);
  }
}
