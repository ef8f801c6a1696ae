import type { App } from "../app";
import type { Layer } from "./Popups";
import type { Ending } from "./Visit";

/**
 * The overlay that blocks the screen while something runs. Each running work has its own text, and the newest text is
 * shown. The overlay disappears when no work is left. A popup that opens meanwhile lies above it.
 */
export class Busy {
  constructor(private readonly app: App) {}

  get text(): string | undefined {
    return this.app.popups.layers.filter((layer) => layer.kind === "busy").pop()?.text;
  }

  /** Shows the overlay until the work ends, whether or not it fails. A text that changes is given as a function. */
  async during<T>(text: string | (() => string), work: Ending<T> | (() => Ending<T>)): Promise<T> {
    const { popups } = this.app;
    const owner: Layer = {
      kind: "busy",
      get text() {
        return typeof text === "function" ? text() : text;
      },
    };
    popups.add(owner);
    try {
      return await (typeof work === "function" ? work() : work);
    } finally {
      popups.remove(owner);
    }
  }
}
