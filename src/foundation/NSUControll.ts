import type { App } from "../app";

/** Numbers the day's sales and transactions. */
export class NSUControll {
  constructor(protected readonly app: App) {}
  currentNSU(): number {
    return 99;
  }
  currentCartNSU(): number | undefined {
    return undefined;
  }
  incrementNSU(_persist = true): number {
    return 100;
  }
  incrementCartNSU(): number {
    return 100;
  }
}
