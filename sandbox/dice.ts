/** Random numbers that can be repeated: they depend on the seed alone. */
export class Dice {
  private state = 0;

  set seed(seed: number) {
    this.state = seed * 2654435761;
  }

  /** A whole number from 0 to below the limit. */
  random = (limit: number): number => {
    this.state = (Math.imul(this.state, 1664525) + 1013904223) >>> 0;
    return Math.floor((this.state / 2 ** 32) * limit);
  };

  pick = <T>(list: readonly T[]): T => list[this.random(list.length)] as T;
}
