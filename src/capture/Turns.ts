/** Does one thing after another, in the order in which they were asked for. */
export class Turns {
  private last: Promise<void> = Promise.resolve();
  private open = 0;

  /** Whether something is at work or waits for its turn. */
  get taken(): boolean {
    return this.open > 0;
  }

  /** The outcome of the work. A failure is the caller's; the next turn comes all the same. */
  async take<T>(work: () => T | Promise<T>): Promise<T> {
    const before = this.last;
    let end = () => {};
    this.last = new Promise((resolve) => {
      end = resolve;
    });
    this.open++;
    try {
      await before;
      return await work();
    } finally {
      this.open--;
      end();
    }
  }
}
