import type { App } from "../app";
import { OutdatedPage } from "../platform/code";
import type { View } from "./Screens";
import type { Text } from "./text";

export interface PopupButton<T> {
  text: string;
  /** The affirmative button, in the theme's colour. Enter in the popup's input taps it, too. */
  main?: boolean;
  /** Escape taps this button. If a popup has only one button, Escape taps that. */
  cancel?: boolean;
  isDisabled?(): boolean;
  /** The popup's answer when this button closes it. */
  answer?: T;
  /**
   * Called at the tap instead of using `answer`. The popup closes with the result; it stays open when there is none.
   */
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
  /** A field for one line of text. `value` holds what was typed. */
  input?: PopupInput;
  /** The layout under `views/` that draws the body from `ctrl`. */
  view?: string;
  ctrl?: unknown;
  className?: string | undefined;
}

export interface PopupInput {
  type: "text" | "tel" | "password";
  /** The name of the input. By default the popup's title is its name. */
  label?: string;
  placeholder?: string | undefined;
  value: string;
  maxLength?: number;
  /** Accepts only digits. */
  digits?: boolean;
}

/** An open popup or window. It settles with the answer when it closes, and the caller can close it, too. */
export interface PopupHandle<T> extends Promise<T | undefined> {
  close(answer?: T): void;
}

/** Something that lies over the screen and blocks everything below. */
export type Layer = Popup | Window | { kind: "busy"; readonly text: string };

export interface Popup extends Drawn {
  kind: "popup";
  request: PopupRequest<unknown>;
}

export interface Window extends Drawn {
  kind: "window";
  view: string;
  /** Whether Escape and the back button leave it open. */
  stays: boolean;
}

interface Drawn {
  /** The component that draws the window, or the body of the popup. It is fetched when it is needed. */
  View?: View;
  ctrl: unknown;
  close(answer?: unknown): void;
}

/** The popups and windows over the screen. The newest lies on top. Only the newest popup is visible. */
export class Popups {
  /** In the order in which they were opened. */
  readonly layers: Layer[] = [];

  constructor(private readonly app: App) {}

  show<T>(request: PopupRequest<T>): PopupHandle<T> {
    const { view, ctrl } = request;
    return this.open(view, (close) => ({ kind: "popup", request, ctrl, close }) as Popup);
  }

  /**
   * Opens a window that slides up from the foot and fills the screen. Its layout draws all of it. If the same window is
   * open, it is closed first: the caller keeps only the newest handle, and could not close the old window.
   */
  slideUp<T = void>(view: string, ctrl: unknown, { stays = false } = {}): PopupHandle<T> {
    const isSame = (layer: Layer) => layer.kind === "window" && layer.view === view && layer.ctrl === ctrl;
    for (const layer of this.layers.filter(isSame)) (layer as Window).close();
    return this.open(view, (close) => ({ kind: "window", view, ctrl, close, stays }));
  }

  /** Handles a tap on a button. A second tap on a popup that is already closed does nothing. */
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

  /** Handles Escape: taps the popup's cancel button, or closes the window unless it stays. An overlay ignores it. */
  cancel(layer: Layer): void {
    if (layer.kind === "window" && !layer.stays) layer.close();
    if (layer.kind !== "popup") return;
    const { buttons } = layer.request;
    const button = buttons.length === 1 ? buttons[0] : buttons.find(({ cancel }) => cancel);
    if (button) this.tap(layer, button);
  }

  /**
   * Does the same for the top layer when the device's back button is pressed. Returns false when nothing lies over the
   * screen.
   */
  goBack(): boolean {
    const top = this.layers[this.layers.length - 1];
    if (top) this.cancel(top);
    return top !== undefined;
  }

  /** Closes all popups and windows without an answer. */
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
