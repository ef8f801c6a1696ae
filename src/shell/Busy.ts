/**
 * The overlay that blocks the screen while something runs. Every piece of work owns its own text: the newest
 * one is shown, and the overlay goes when no work is left.
 */
export class Busy {
  private readonly works: { text: string }[] = [];

  get text(): string | undefined {
    return this.works.at(-1)?.text;
  }

  /** Shows the overlay until the work is over, in every outcome. */
  async during<T>(text: string, work: Promise<T> | (() => Promise<T>)): Promise<T> {
    const owner = { text };
    this.works.push(owner);
    try {
      return await (typeof work === "function" ? work() : work);
    } finally {
      this.works.splice(this.works.indexOf(owner), 1);
    }
  }
}
