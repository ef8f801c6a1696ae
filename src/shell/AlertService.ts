import type { App } from "../app";
import type { PopupHandle } from "./Popups";

/** Popups that tell or ask the operator something; each also logs its text. */
export class AlertService {
  constructor(protected readonly app: App) {}

  info(_message: string, _okText?: string): PopupHandle<void> {
    throw new Error("not built yet");
  }
  warn(_message: string): PopupHandle<void> {
    throw new Error("not built yet");
  }
  error(_message: string): PopupHandle<void> {
    throw new Error("not built yet");
  }
  /** Called with one text only, that text is the title. */
  alert(_title: string, _message?: string): PopupHandle<void> {
    throw new Error("not built yet");
  }
  async show(
    _title: string,
    _message: string,
    _okText?: string,
    _expiry?: number,
  ): Promise<boolean | undefined> {
    throw new Error("not built yet");
  }
  /** Shows the failure's own text, or the default when it has none. */
  restError(_failure: unknown, _defaultMessage: string): PopupHandle<void> {
    throw new Error("not built yet");
  }
  async confirm(
    _message: string,
    _expiry?: number,
    _title?: string,
    _okText?: string,
    _cancelText?: string,
  ): Promise<boolean> {
    throw new Error("not built yet");
  }
  prompt(
    _title: string,
    _placeholder?: string,
    _inputType?: string,
    _subtitle?: string,
    _initialText?: string,
    _okText?: string,
    _cancelText?: string,
  ): PopupHandle<string> {
    throw new Error("not built yet");
  }
}
