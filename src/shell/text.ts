/** The text of a popup: a plain string, which is shown as it is, or a text made with `text`. */
export type Text = string | RichText;

/**
 * Makes a text of the program with line breaks (`<br>`) and bold words (`<b>`). Inserted values are shown as they are,
 * even if they contain markup:
 *
 *     text`Produto não encontrado!<br>Código: <b>${code}</b>`
 */
export function text(own: TemplateStringsArray, ...inserted: unknown[]): RichText {
  return new RichText(own, inserted.map(String));
}

/** Makes a text of the back office, in which only line breaks and bold words count. Other markup is shown as it is. */
export function marked(text: string): Text {
  return text.includes("<") ? new RichText([text], []) : text;
}

export class RichText {
  readonly runs: { text: string; bold: boolean }[] = [];

  constructor(
    private readonly own: readonly string[],
    private readonly inserted: readonly string[],
  ) {
    let bold = false;
    own.forEach((words, index) => {
      for (const piece of words.split(/(<\/?b>)/i)) {
        if (/^<\/?b>$/i.test(piece)) bold = piece[1] !== "/";
        else this.runs.push({ text: piece.replace(/ *<br *\/?> */gi, "\n"), bold });
      }
      this.runs.push({ text: inserted[index] ?? "", bold });
    });
  }

  /** The text with its markup, for the log. */
  toString(): string {
    return this.own.map((words, index) => words + (this.inserted[index] ?? "")).join("");
  }
}
