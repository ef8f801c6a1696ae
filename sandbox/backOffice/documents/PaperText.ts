/** Text for paper with so many columns. Long lines are wrapped, never cut off. */
export class PaperText {
  readonly lines: string[] = [];

  constructor(readonly columns: number) {}

  write(text: string): void {
    this.lines.push(...this.wrap(text));
  }

  centre(text: string): void {
    for (const line of this.wrap(text)) this.lines.push(" ".repeat((this.columns - line.length) / 2) + line);
  }

  /** A name on the left, and its value on the right. */
  pair(name: string, value: string): void {
    const lines = this.wrap(name);
    const last = lines.pop() ?? "";
    const room = this.columns - last.length;
    if (value.length < room) lines.push(last + value.padStart(room));
    else lines.push(last, value.padStart(this.columns));
    this.lines.push(...lines);
  }

  rule(): void {
    this.lines.push("-".repeat(this.columns));
  }

  /** Breaks the text between words, or within a word that is longer than a line. */
  private wrap(text: string): string[] {
    const { columns } = this;
    const part = new RegExp(`\\S(.{0,${columns - 2}}\\S)?(?!\\S)|\\S{${columns}}`, "g");
    return text.match(part) ?? [""];
  }
}
