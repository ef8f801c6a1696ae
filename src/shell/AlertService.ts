import type { App } from "../app";
import { messageOf } from "../foundation/failures";
import type { PopupButton, PopupHandle, PopupInput, PopupRequest } from "./Popups";
import { marked, type Text } from "./text";

/** The data of the list popup: it shows these fields of each entry, each with its title, if it has one. */
export interface AlertList<T = Record<string, unknown>> {
  list: T[];
  lines: { title?: string; field: string }[];
  /** With this, each entry has a button that calls it. */
  onRemove?: ((entry: T) => void) | undefined;
}

/**
 * Popups that tell or ask the operator something. Each result settles when its popup closes. Messages to the operator
 * are logged; questions only when they expire.
 */
export class AlertService {
  constructor(protected readonly app: App) {}

  info(message: Text, okText?: string): PopupHandle<void> {
    this.app.logService.info(`${message}`);
    return this.tell("Info", message, okText);
  }

  warn(message: Text): PopupHandle<void> {
    this.app.logService.warn(`${message}`);
    return this.tell("Aviso", message);
  }

  /** Warns, and returns whether the operator has tapped "OK": who closes the popup otherwise may not have read it. */
  async isWarningRead(message: Text): Promise<boolean> {
    this.app.logService.warn(`${message}`);
    const buttons = [{ ...ok<boolean>(), answer: true }];
    return (await this.app.popups.show({ title: "Aviso", message, buttons })) === true;
  }

  error(message: Text): PopupHandle<void> {
    this.app.logService.error(`${message}`);
    return this.tell("Erro", message);
  }

  /** When only one text is given, it is the title. */
  alert(title: string, message: Text = ""): PopupHandle<void> {
    this.app.logService.info(`${message}`);
    return this.tell(title, message);
  }

  /** Shows the failure's own text. When it has none, the default tells at least what failed. */
  restError(failure: unknown, defaultMessage: string): PopupHandle<void> {
    return this.error(marked(messageOf(failure, defaultMessage)));
  }

  /** With an `expiry` in milliseconds the popup closes by itself, and the answer is true. */
  show(title: string, message: Text, okText?: string, expiry = 0): PopupHandle<boolean> {
    const request = { title, message, buttons: [ok<boolean>(okText)] };
    return this.expiring(request, expiry, (popup) => popup.close(true));
  }

  /**
   * Asks a question. A cancel, the end of the time and a popup that is closed from outside mean no. With an `expiry` of
   * 0 the question waits for ever.
   */
  async confirm(
    message: Text,
    expiry = 40000,
    title = "Confirmação",
    okText?: string,
    cancelText?: string,
  ): Promise<boolean> {
    const buttons = [
      { text: cancelText || "Cancelar", cancel: true, answer: false },
      { ...ok<boolean>(okText), answer: true },
    ];
    const answer = await this.expiring({ title, message, buttons }, expiry, (popup) => {
      popup.close(false);
      this.app.logService.warn(`A confirmação '${message}' foi rejeitada por limite de tempo.`);
    });
    return answer === true;
  }

  /** Asks for a text, which may be empty. Returns undefined when the operator cancels. */
  prompt(
    title: string,
    placeholder?: string,
    inputType: PopupInput["type"] = "text",
    subtitle?: string,
    initialText = "",
    okText?: string,
    cancelText?: string,
  ): PopupHandle<string> {
    const input: PopupInput = { type: inputType, placeholder, value: initialText };
    const buttons: PopupButton<string>[] = [
      { text: cancelText || "Cancelar", cancel: true },
      { ...ok(okText), onTap: () => ({ answer: input.value }) },
    ];
    return this.app.popups.show({ title, subtitle, input, buttons });
  }

  /** Asks for a number of one to three digits, and returns it as text. Returns undefined when the operator cancels. */
  showNumericPopup(title: string, subtitle?: string): PopupHandle<string> {
    const input: PopupInput = { type: "tel", value: "", maxLength: 3, digits: true };
    const buttons: PopupButton<string>[] = [
      { text: "Cancel", cancel: true },
      { ...ok(), onTap: () => (input.value ? { answer: input.value } : undefined) },
    ];
    return this.app.popups.show({ title, subtitle, input, buttons });
  }

  /** Shows a list. The popup stays open when an entry is removed; the caller may close it. */
  showAlertList<T extends object>(
    title: string,
    list: T[],
    lines: AlertList["lines"],
    onRemove?: (entry: T) => void,
  ): PopupHandle<void> {
    const ctrl: AlertList<T> = { list, lines, onRemove };
    return this.app.popups.show({ title, view: "views/list-generic", ctrl, buttons: [ok()] });
  }

  /**
   * Shows a layout for this time, with the data of the calling screen. That data may have buttons and a style class for
   * the popup. The result settles when the time is over, even if the popup closes before.
   */
  expirablePopup(view: string, ctrl: object, expiry = 3000): Promise<void> {
    const { buttons = [], cssClass }: { buttons?: PopupButton<void>[]; cssClass?: string } = ctrl;
    const popup = this.app.popups.show({ view, ctrl, buttons, className: cssClass });
    return new Promise((resolve) => {
      this.app.platform.clock.after(expiry, () => {
        popup.close();
        resolve();
      });
    });
  }

  private tell(title: string, message: Text, okText?: string): PopupHandle<void> {
    return this.app.popups.show({ title, message, buttons: [ok(okText)] });
  }

  /** Shows a popup that ends by itself after this time, unless the operator answers first. */
  private expiring<T>(
    request: PopupRequest<T>,
    expiry: number,
    onExpiry: (popup: PopupHandle<T>) => void,
  ): PopupHandle<T> {
    if (!(expiry > 0)) return this.app.popups.show(request);
    const popup = this.app.popups.show({ ...request, subtitle: `(expira em ${expiry / 1000} seg.)` });
    popup.then(this.app.platform.clock.after(expiry, () => onExpiry(popup)));
    return popup;
  }
}

function ok<T = void>(text?: string): PopupButton<T> {
  return { text: text || "OK", main: true };
}
