/** What a popup can say: a plain text, shown letter by letter, or one made with `text`. */
export type Text = string | RichText;

/**
 * A text of the program's own with line breaks (`<br>`) and bold words (`<b>`). Whatever is put into it is
 * only text, markup included:
 *
 *     text`Produto não encontrado!<br>Código: <b>${code}</b>`
 */
export function text(own: TemplateStringsArray, ...inserted: unknown[]): RichText {
  return new RichText(own, inserted.map(String));
}

/** A text from the back office, whose line breaks and bold words count too. Any other markup is only text. */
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

  /** As it was written, markup included: the form for the log. */
  toString(): string {
    return this.own.map((words, index) => words + (this.inserted[index] ?? "")).join("");
  }
}
