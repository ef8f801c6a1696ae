import type { ComponentType } from "preact";

export interface PopupButton<T> {
  text: string;
  /** The affirmative button, in the theme's colour. */
  main?: boolean;
  /** The popup's answer; nothing keeps it open. */
  onTap(): PopupAnswer<T> | undefined;
}

export interface PopupAnswer<T> {
  answer: T;
}

/** What a popup shows. Texts are text: only line breaks and `<b>` in the program's own words have an effect. */
export interface PopupRequest<T> {
  title: string;
  subtitle?: string;
  message?: string;
  buttons: PopupButton<T>[];
  /** One line to type into; the button's action reads `value`. */
  input?: { type: string; placeholder?: string; value: string; maxLength?: number };
  /** Draws the body from the calling screen's data. */
  view?: ComponentType<{ ctrl: never }>;
  ctrl?: unknown;
  className?: string;
}

/** An open popup: its answer when the operator gives one, and a way for the caller to close it. */
export interface PopupHandle<T> extends Promise<T | undefined> {
  close(answer?: T): void;
}
