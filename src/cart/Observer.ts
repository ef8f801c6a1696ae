/** Callbacks that run in the order in which they were added. */
export class Observer {
  private callbacks: (() => void)[] = [];

  add(callback: () => void): void {
    this.callbacks.push(callback);
  }
  remove(callback: () => void): void {
    this.callbacks = this.callbacks.filter((each) => each !== callback);
  }
  notify(): void {
    for (const callback of [...this.callbacks]) if (this.callbacks.includes(callback)) callback();
  }
  clear(): void {
    this.callbacks = [];
  }
}
