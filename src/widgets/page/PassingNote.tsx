import type { App } from "../../app";
import { Words } from "./Words";

/** A short notice between the content of the screen and its foot. There it covers nothing and moves no button. */
export function PassingNote({ app: { toasts } }: { app: App }) {
  const { shown } = toasts;
  return (
    <div class="note" role="status">
      {shown && (
        <button
          type="button"
          key={shown}
          onClick={({ currentTarget }) => toasts.dismiss(isCut(currentTarget.lastElementChild))}
        >
          <b>{shown.title}</b>
          <span>
            <Words text={shown.message} />
          </span>
        </button>
      )}
    </div>
  );
}

/** Whether the message is longer than what the note shows of it. */
function isCut(message: Element | null): boolean {
  return message !== null && message.scrollHeight > message.clientHeight;
}
