import type { App } from "../app";
import { messageOf } from "../foundation/failures";
import type { PopupButton, PopupHandle, PopupInput, PopupRequest } from "./Popups";
import { marked, type Text } from "./text";

/** The list popup: of each entry it shows the named fields, each under its heading when it has one. */
export interface AlertList<T = Record<string, unknown>> {
  list: T[];
  lines: { title?: string; field: string }[];
  /** Gives every entry a button that calls it. */
  onRemove?: ((entry: T) => void) | undefined;
}

/**
 * Popups that tell or ask the operator something. Each result settles when its popup goes away. What the
 * operator is told is logged; what he is asked is not, unless the question expires.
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

  error(message: Text): PopupHandle<void> {
    this.app.logService.error(`${message}`);
    return this.tell("Erro", message);
  }

  /** Called with one text only, that text is the title. */
  alert(title: string, message: Text = ""): PopupHandle<void> {
    this.app.logService.info(`${message}`);
    return this.tell(title, message);
  }

  /** Shows the failure's own text. When it has none, the default tells at least what failed. */
  restError(failure: unknown, defaultMessage: string): PopupHandle<void> {
    return this.error(marked(messageOf(failure, defaultMessage)));
  }

  /** With a time in milliseconds the popup closes by itself, and the answer is then true. */
  show(title: string, message: Text, okText?: string, expiry = 0): PopupHandle<boolean> {
    const request = { title, message, buttons: [ok<boolean>(okText)] };
    return this.expiring(request, expiry, (popup) => popup.close(true));
  }

  /** Cancel, expiry and a popup that is closed from outside all mean no. A time of 0 waits for ever. */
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

  /** The typed text, possibly empty; nothing when the operator cancels. */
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

  /** One to three digits, as text; nothing when the operator cancels. */
  showNumericPopup(title: string, subtitle?: string): PopupHandle<string> {
    const input: PopupInput = { type: "tel", value: "", maxLength: 3, digits: true };
    const buttons: PopupButton<string>[] = [
      { text: "Cancel", cancel: true },
      { ...ok(), onTap: () => (input.value ? { answer: input.value } : undefined) },
    ];
    return this.app.popups.show({ title, subtitle, input, buttons });
  }

  /** Stays open when an entry is removed: the caller may close it. */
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
   * Shows a layout over the calling screen's data for a while. That data may name buttons and a style class
   * for the popup. The result never comes earlier.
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

  /** The operator's answer and the end of the time race; the first one counts. */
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
