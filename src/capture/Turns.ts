/** Runs tasks one after another, in the order in which they were given. */
export class Turns {
  private last: Promise<void> = Promise.resolve();
  private open = 0;

  /** Whether a task is running or waiting. */
  get taken(): boolean {
    return this.open > 0;
  }

  /**
   * Runs the task when its turn comes, and returns its result. When it fails, the caller gets the failure, and the next
   * task runs all the same.
   */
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
