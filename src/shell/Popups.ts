import type { App } from "../app";
import { OutdatedPage } from "../platform/code";
import type { View } from "./Screens";
import type { Text } from "./text";

export interface PopupButton<T> {
  text: string;
  /** The affirmative button, in the theme's colour; Enter in the popup's input taps it. */
  main?: boolean;
  /** The button that Escape taps. A popup's only button is that by itself. */
  cancel?: boolean;
  isDisabled?(): boolean;
  /** What the popup answers when this button closes it. */
  answer?: T;
  /** Decides at the tap instead: the result closes the popup, nothing keeps it open. */
  onTap?(): PopupAnswer<T> | undefined;
}

export interface PopupAnswer<T> {
  answer?: T;
}

export interface PopupRequest<T> {
  title?: string;
  subtitle?: string | undefined;
  message?: Text | undefined;
  buttons: PopupButton<T>[];
  /** One line to type into; the button's action reads `value`. */
  input?: PopupInput;
  /** The layout under `views/` that draws the body from `ctrl`. */
  view?: string;
  ctrl?: unknown;
  className?: string | undefined;
}

export interface PopupInput {
  type: "text" | "tel" | "password";
  /** Without one the popup's title names the input. */
  label?: string;
  placeholder?: string | undefined;
  value: string;
  maxLength?: number;
  /** Takes digits and nothing else. */
  digits?: boolean;
}

/** An open popup or window: its answer when it goes away, and a way for the caller to close it. */
export interface PopupHandle<T> extends Promise<T | undefined> {
  close(answer?: T): void;
}

/** Something that lies over the screen and blocks what is below it. */
export type Layer = Popup | Window | { kind: "busy"; readonly text: string };

export interface Popup extends Drawn {
  kind: "popup";
  request: PopupRequest<unknown>;
}

export interface Window extends Drawn {
  kind: "window";
  /** Neither Escape nor the back button closes it. */
  stays: boolean;
}

interface Drawn {
  /** Fetched when it is needed: what draws the window, or the body of the popup. */
  View?: View;
  ctrl: unknown;
  close(answer?: unknown): void;
}

/** Popups and windows over the screen. The newest lies on top; of several popups only that one is seen. */
export class Popups {
  /** In the order in which they came. */
  readonly layers: Layer[] = [];

  constructor(private readonly app: App) {}

  show<T>(request: PopupRequest<T>): PopupHandle<T> {
    const { view, ctrl } = request;
    return this.open(view, (close) => ({ kind: "popup", request, ctrl, close }) as Popup);
  }

  /** A window of the size of the screen that slides up from the foot. Its layout draws all of it. */
  slideUp<T = void>(view: string, ctrl: unknown, { stays = false } = {}): PopupHandle<T> {
    return this.open(view, (close) => ({ kind: "window", ctrl, close, stays }));
  }

  /** A button's tap. A second one that comes before the popup is gone from the screen does nothing. */
  tap(popup: Popup, button: PopupButton<unknown>): void {
    if (!this.layers.includes(popup) || button.isDisabled?.()) return;
    const outcome = button.onTap ? button.onTap() : { answer: button.answer };
    if (outcome) popup.close(outcome.answer);
  }

  add(layer: Layer): void {
    this.layers.push(layer);
    this.app.barcodeService.giveWay();
  }

  remove(layer: Layer): void {
    const place = this.layers.indexOf(layer);
    if (place >= 0) this.layers.splice(place, 1);
    this.app.barcodeService.giveWay();
  }

  /** Escape: taps the popup's button that cancels, or closes the window unless it stays. What runs goes on. */
  cancel(layer: Layer): void {
    if (layer.kind === "window" && !layer.stays) layer.close();
    if (layer.kind !== "popup") return;
    const { buttons } = layer.request;
    const button = buttons.length === 1 ? buttons[0] : buttons.find(({ cancel }) => cancel);
    if (button) this.tap(layer, button);
  }

  /** The same by the device's back button, for what lies on top. Whether anything did. */
  goBack(): boolean {
    const top = this.layers[this.layers.length - 1];
    if (top) this.cancel(top);
    return top !== undefined;
  }

  /** What is open goes away without an answer. */
  closeAll(): void {
    for (const layer of [...this.layers]) if (layer.kind !== "busy") layer.close();
  }

  private open<T>(view: string | undefined, make: (close: Drawn["close"]) => Popup | Window): PopupHandle<T> {
    let settle: (answer: T | undefined) => void;
    const answered = new Promise<T | undefined>((resolve) => {
      settle = resolve;
    });
    const close = (answer?: unknown) => {
      this.remove(layer);
      settle(answer as T | undefined);
    };
    const layer = make(close);
    this.add(layer);
    if (view) void this.fetch(view, layer);
    return Object.assign(answered, { close });
  }

  private async fetch(view: string, layer: Drawn): Promise<void> {
    const { platform, screens, alertService } = this.app;
    try {
      layer.View = await platform.code.fetch(view, async () => screens.loadView?.(view));
    } catch (failure) {
      layer.close();
      const isOutdated = failure instanceof OutdatedPage;
      alertService.error(
        isOutdated ? failure.message : "Não foi possível carregar a tela. Verifique a conexão.",
      );
    }
  }
}
