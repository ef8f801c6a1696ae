import type { ComponentChildren } from "preact";
import { onSwipeLeft } from "../swipe";

interface Props {
  title: string;
  /** Names with their values. Empty or false values are left out; of true ones only the name is shown. */
  details: Record<string, ComponentChildren>;
  /** Opens further options for the row, after a swipe or a tap on its button. */
  onOptions?: (() => void) | undefined;
  /** Quantity and amount. They have their own place, so that the title may have any length. */
  children: ComponentChildren;
  /** A button beside the title. */
  shortcut?: ComponentChildren;
  after?: ComponentChildren;
}

/** Whether the services of any product are open. Their buttons are too near for swipes. */
function showsServices(): boolean {
  return document.querySelector(".cart-row details[open]") !== null;
}

/** A row for something in the sale. */
export function CartRow({ title, details, onOptions, children, shortcut, after }: Props) {
  return (
    <div class="cart-row" {...(onOptions && onSwipeLeft(() => showsServices() || onOptions()))}>
      <header>
        <h2>{title}</h2>
        {shortcut}
        {onOptions && (
          <button type="button" aria-label={`Opções de ${title}`} onClick={onOptions}>
            ⋮
          </button>
        )}
      </header>
      <p>
        {Object.entries(details).map(([name, value]) =>
          value ? (
            <span key={name}>
              {name} <b>{value}</b>
            </span>
          ) : null,
        )}
      </p>
      <div>{children}</div>
      {after}
    </div>
  );
}
